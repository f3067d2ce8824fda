import 'expo';
import '#/platform/fetchErrors';
import '#/root/start';

if (process.env.EXPO_PUBLIC_DEBUG_PAGES) require('#/dev/extension/installDemoExtension');
