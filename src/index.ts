import { page } from '#/platform/page';

// Loaded only where something starts: the outer page of a monitor has nothing to do but to show the frame.
if (!page.isFrame) require('#/root/start');
