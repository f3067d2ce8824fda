/*
 * Checks that the panel reserves the keyboard's height below a page when the visual viewport
 * shrinks.
 */
import { act, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { EmbeddedWebView } from './EmbeddedWebView';

test('a linked page makes room for the keyboard of a browser that would shift the page for it', () => {
  const viewport = Object.assign(new EventTarget(), { height: window.innerHeight, scale: 1 });
  vi.stubGlobal('visualViewport', viewport);
  vi.stubGlobal('scrollTo', vi.fn());
  render(<EmbeddedWebView url="https://other.example/" close={() => {}} />);
  // The window's own height stays the same, so the missing 300 pixels count as the keyboard and
  // become the height of the panel's last child.
  viewport.height -= 300;
  act(() => void viewport.dispatchEvent(new Event('resize')));
  const { lastElementChild } = screen.getByTitle('page').parentElement?.parentElement ?? {};
  expect(lastElementChild).toHaveProperty('style.height', '300px');
});
