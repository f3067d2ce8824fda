import { page } from '#/platform/page';
import { showDownloadFailure } from '#/platform/page/showDownloadFailure';

/** Starts the space viewer if the page's URL names it, and returns whether it did. */
export function startViewer(): boolean {
  if (!/^\/(space|s)\//.test(page.path)) return false;
  import('./runViewer').catch((error) => showDownloadFailure("We couldn't access this space!", error));
  // Download the 3D chunk in parallel. If that fails, the viewer retries and reports the error.
  import('./SpaceSession').catch(() => {});
  return true;
}
