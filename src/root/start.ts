import { AppRegistry, LogBox } from 'react-native';
import { AppConfig } from '#/core/config/stackenv';
import { environment } from '#/platform/environment';
import { fonts } from '#/platform/fonts';
import { identity } from '#/platform/identity';
import { links } from '#/platform/links';
import { page } from '#/platform/page';
import { rejections } from '#/platform/rejections';
import { splash } from '#/platform/splash';
import { analytics } from '#/platform/vendors/analytics';
import { BugsnagLogClientInterface } from '#/runtime/logging/BugsnagLogClientInterface';
import { ConsoleLogClientInterface } from '#/runtime/logging/ConsoleLogClientInterface';
import { DebugScreenLogClientInterface } from '#/runtime/logging/DebugScreenLogClientInterface';
import { FireBaseLoggingClientInterface } from '#/runtime/logging/FireBaseLoggingClientInterface';
import { getLogger } from '#/runtime/logging/getLogger';
import { initLogging } from '#/runtime/logging/initLogging';
// These two subscribe at start-up, so that the debug overlay has the history from before it was opened.
import '#/app/diagnostics/PerformanceStateTracker';
import '#/app/diagnostics/TarsenStateTracker';
import { debugPage } from './debugPages';
import { Entry } from './Entry';
import { createRejectionReporter } from './reportRejections';

/** The root component name in the app's native projects. */
const APP_NAME = 'vesk';

splash.keep();
initLogging(
  AppConfig.LOGGING_LEVEL ?? 'error',
  environment.isDevelopment()
    ? [
        new ConsoleLogClientInterface(),
        new DebugScreenLogClientInterface(),
        new FireBaseLoggingClientInterface(analytics, true),
      ]
    : [new BugsnagLogClientInterface(), new FireBaseLoggingClientInterface(analytics, false)],
);
LogBox.ignoreAllLogs();
rejections.onUnhandled(createRejectionReporter());
links.collect();
// Decrypts the stored tokens while the providers mount. The session reads them again, and handles a failure.
identity.current().catch(() => {});
// Text uses the system font until the fonts have loaded.
fonts.load().catch((error) => getLogger().warn(`Failed to load the fonts: ${error}`));

// Expo Go and the projects that `expo prebuild` generates ask for "main".
for (const name of [APP_NAME, 'main']) AppRegistry.registerComponent(name, () => debugPage() ?? Entry);
if (page.root) AppRegistry.runApplication(APP_NAME, { rootTag: page.root });
