import 'expo';
import '#/platform/fetchErrors';
import '#/root/start';
// The last import, since an app that cannot start must still end.
import '#/platform/uncaughtErrors';

if (process.env.EXPO_PUBLIC_DEBUG_PAGES) require('#/dev/extension/installDemoExtension');
