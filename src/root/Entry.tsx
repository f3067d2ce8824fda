import { useEffect } from 'react';
import { splash } from '#/platform/splash';
import { ErrorBoundary } from '#/ui/screens/ErrorBoundary';
import { AppContainer } from './AppContainer';

export function Entry() {
  useEffect(() => splash.hide(), []);
  return (
    <ErrorBoundary name="App">
      <AppContainer />
    </ErrorBoundary>
  );
}
