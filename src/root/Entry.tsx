import { useEffect } from 'react';
import { splash } from '#/platform/splash';
import { AppContainer } from './AppContainer';

export function Entry() {
  useEffect(() => splash.hide(), []);
  return <AppContainer />;
}
