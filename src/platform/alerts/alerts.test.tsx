import { expect, test, vi } from 'vitest';
import { alerts } from './index.web';

test('the second press of a double tap does not answer an alert that opens a little later', async () => {
  // jsdom has no modal dialogs.
  Object.assign(HTMLDialogElement.prototype, { showModal: vi.fn(), close: vi.fn() });
  const fail = async () => {
    await null;
    alerts.show('The space was not deleted');
  };
  alerts.show('Delete Confirmation', undefined, [{ text: 'Delete', onPress: fail }]);
  document.querySelector<HTMLElement>('dialog button')?.click();
  const shield = [...document.querySelectorAll('div')].find(({ style }) => style.position === 'fixed');
  // Outside the dialog, it would be below the modal layer.
  await vi.waitFor(() => expect(shield?.parentElement?.ariaLabel).toBe('The space was not deleted'));
  alerts.cancelAll();
});
