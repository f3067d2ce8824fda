import { AppRegistry } from 'react-native';
import { environment } from '#/platform/environment';
import { fonts } from '#/platform/fonts';
import { page } from '#/platform/page';
import { ConsoleLogClientInterface } from '#/runtime/logging/ConsoleLogClientInterface';
import { initLogging } from '#/runtime/logging/initLogging';
import { AppBridge } from './AppBridge';
import { log } from './log';
import { Viewer } from './Viewer';
import { ViewerPage } from './ViewerPage';

const APP_NAME = 'viewer';

const bridge = new AppBridge();
initLogging(environment.isDevelopment() ? 'debug' : 'warning', [new ConsoleLogClientInterface(), bridge]);
const viewer = new Viewer(bridge);
viewer.start(page.path);

// No text is shown until the place is on screen or something has gone wrong.
const unsubscribe = viewer.subscribe(() => {
  if (viewer.state.phase === 'loading' && !viewer.state.problem) return;
  unsubscribe();
  fonts.load().catch((error) => log.warn('The fonts could not be loaded', error));
});

// Browser tests access the scene and the camera through this. Not included in release builds.
if (process.env.EXPO_PUBLIC_DEBUG_PAGES) Object.assign(window, { __viewer: viewer });

// Deferred, so that it does not delay the request for the space.
setTimeout(() => {
  AppRegistry.registerComponent(APP_NAME, () => ViewerPage);
  AppRegistry.runApplication(APP_NAME, { rootTag: page.root, initialProps: { viewer } });
});
