import 'expo';
import { AppRegistry } from 'react-native';
import { page } from '#/platform/page';
import { debugPage } from './debugPages';
import { Entry } from './Entry';

/** The name that the app is registered under, the same in its manifest. */
const APP_NAME = 'vesk';

AppRegistry.registerComponent(APP_NAME, () => debugPage() ?? Entry);
if (page.root) AppRegistry.runApplication(APP_NAME, { rootTag: page.root });
