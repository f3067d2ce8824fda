import { page } from '#/platform/page';

/** Starts the space viewer if the page's URL names it, and returns whether it did. */
export function startViewer(): boolean {
  if (!/^\/(space|s)\//.test(page.path)) return false;
  // Installs the chunk loader.
  require('expo');
  import('./runViewer').catch(showDownloadFailure);
  // Download the 3D chunk in parallel. If that fails, the viewer retries and reports the error.
  import('./SpaceSession').catch(() => {});
  return true;
}

/** Plain DOM, because the viewer's own views are what failed to load. */
function showDownloadFailure(error: unknown): void {
  const message = document.createElement('p');
  message.style.cssText = 'margin: auto; color: #fff; font: 16px/2 sans-serif; text-align: center';
  const retry = Object.assign(document.createElement('button'), { textContent: 'RETRY' });
  retry.onclick = () => location.reload();
  message.append("We couldn't access this space!", document.createElement('br'), retry);
  page.root?.replaceChildren(message);
  throw error;
}
