import type { Clipboard } from './types';

/** The only way without HTTPS. */
function copySelection(text: string): boolean {
  const field = Object.assign(document.createElement('textarea'), { value: text });
  document.body.append(field);
  field.select();
  const isCopied = document.execCommand('copy');
  field.remove();
  return isCopied;
}

export const clipboard: Clipboard = {
  async copy(text) {
    const written = navigator.clipboard?.writeText(text).then(
      () => true,
      () => false,
    );
    if (!(await written) && !copySelection(text)) throw new Error('The clipboard could not be written');
  },
  paste: () => navigator.clipboard.readText(),
};
