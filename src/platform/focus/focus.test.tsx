import { fireEvent } from '@testing-library/react';
import { expect, test } from 'vitest';
import { focus } from './index.web';

test.each([
  ['typing', 'a', 'off'],
  ['the Escape key', 'Escape', undefined],
])('after %s, the focus returns to the opener of a dialog', (_, key, ring) => {
  document.body.innerHTML = '<button></button><div><input></div>';
  const [opener, dialog, field] = ['button', 'div', 'input'].map((name) =>
    document.querySelector<HTMLElement>(name),
  );
  const release = focus.trap(dialog, { opener, getDismiss: () => undefined });
  field?.focus();
  fireEvent.keyDown(document.body, { key });
  release();
  expect([document.activeElement, opener?.dataset.ring]).toEqual([opener, ring]);
  opener?.blur();
  expect(opener?.dataset.ring).toBeUndefined();
});
