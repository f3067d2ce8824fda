import { page } from '#/platform/page';
import { getEarlyPlayer } from '#/platform/video/getEarlyPlayer';
import { startViewer } from '#/viewer';

function start(): void {
  if (process.env.EXPO_PUBLIC_DEBUG_PAGES) require('#/dev/extension/installDemoExtension');
  // Required lazily: on desktop, the outer page only hosts the app's iframe and does not need the app.
  if (!page.isFrame && !startViewer()) require('#/root/start');
}

const earlyPlayer = getEarlyPlayer();
if (earlyPlayer) earlyPlayer.headStart().then(start);
else start();
