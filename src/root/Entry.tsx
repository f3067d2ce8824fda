import { useEffect } from 'react';
import { fonts } from '#/platform/fonts';
import { AppWindow } from '#/platform/screen/AppWindow';
import { splash } from '#/platform/splash';
import { ErrorBoundary } from '#/ui/screens/ErrorBoundary';
import { AppContainer } from './AppContainer';

export function Entry() {
  const isReady = fonts.useReady();
  return <AppWindow testID="app_root">{isReady && <App />}</AppWindow>;
}

function App() {
  useEffect(() => splash.hide(), []);
  return (
    <ErrorBoundary name="App">
      <AppContainer />
    </ErrorBoundary>
  );
}
