import { page } from './index';

/** Offers to reload the page. Plain DOM, because what failed to load are the views. Rethrows the error. */
export function showDownloadFailure(title: string, error: unknown): never {
  const message = Object.assign(document.createElement('div'), { className: 'download-failure' });
  const retry = Object.assign(document.createElement('button'), { textContent: 'RETRY' });
  retry.onclick = page.reload;
  message.append(title, retry);
  page.root?.replaceChildren(message);
  throw error;
}
