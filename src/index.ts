import { page } from '#/platform/page';
import { startViewer } from '#/viewer';

// Loaded only where something starts: the outer page of a monitor has nothing to do but to show the frame.
if (!page.isFrame && !startViewer()) require('#/root/start');
