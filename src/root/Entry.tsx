import { useEffect } from 'react';
import { AppWindow } from '#/platform/screen/AppWindow';
import { splash } from '#/platform/splash';
import { ErrorBoundary } from '#/ui/screens/ErrorBoundary';
import { AppContainer } from './AppContainer';

export function Entry() {
  return (
    <AppWindow testID="app_root">
      <App />
    </AppWindow>
  );
}

function App() {
  useEffect(() => splash.hide(), []);
  return (
    <ErrorBoundary name="App">
      <AppContainer />
    </ErrorBoundary>
  );
}
