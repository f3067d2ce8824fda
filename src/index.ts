import { page } from '#/platform/page';
import { startViewer } from '#/viewer';

if (process.env.EXPO_PUBLIC_DEBUG_PAGES) require('#/dev/extension/installDemoExtension');

// Required lazily: on desktop, the outer page only hosts the app's iframe and does not need the app.
if (!page.isFrame && !startViewer()) require('#/root/start');
