import { act, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { Player } from './Player.web';

afterEach(() => vi.restoreAllMocks());

test('where autoplay is off, a video starts with the next touch unless it is paused by then', async () => {
  vi.spyOn(HTMLMediaElement.prototype, 'load').mockImplementation(() => {});
  vi.spyOn(HTMLMediaElement.prototype, 'pause').mockImplementation(() => {});
  const play = vi
    .spyOn(HTMLMediaElement.prototype, 'play')
    .mockRejectedValue(new DOMException('blocked', 'NotAllowedError'));
  const touch = () => act(async () => void window.dispatchEvent(new Event('touchend')));
  const source = { uri: '/trailer.mp4' };
  const view = render(<Player source={source} muted />);
  await act(async () => {});
  await touch();
  expect(play).toHaveBeenCalledTimes(2);
  view.rerender(<Player source={source} muted paused />);
  await touch();
  expect(play).toHaveBeenCalledTimes(2);
  view.unmount();
});
