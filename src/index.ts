import { page } from '#/platform/page';
import { startViewer } from '#/viewer';

if (process.env.EXPO_PUBLIC_DEBUG_PAGES) require('#/dev/extension/installDemoExtension');

// Loaded only where something starts: the outer page of a monitor has nothing to do but to show the frame.
if (!page.isFrame && !startViewer()) require('#/root/start');
