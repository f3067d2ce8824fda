import { page } from './index';

/** Offers to reload the page. Plain DOM, because what failed to load are the views. Rethrows the error. */
export function showDownloadFailure(title: string, error: unknown): never {
  const message = document.createElement('p');
  message.style.cssText = 'margin: auto; color: #fff; font: 16px/2 sans-serif; text-align: center';
  const retry = Object.assign(document.createElement('button'), { textContent: 'RETRY' });
  retry.onclick = page.reload;
  message.append(title, document.createElement('br'), retry);
  page.root?.replaceChildren(message);
  throw error;
}
