import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { loadLater } from './loadLater';
import { ErrorBoundary } from './screens/ErrorBoundary';

afterEach(() => {
  vi.useRealTimers();
});

test('a screen that could not be downloaded can be left or retried', async () => {
  const download = vi
    .fn(async () => () => 'Loaded')
    .mockRejectedValueOnce(Object.assign(new Error('offline'), { name: 'ChunkLoadError' }));
  const Screen = loadLater(download);
  const onBack = vi.fn();
  render(
    <ErrorBoundary name="SEARCH" onBack={onBack}>
      <Screen />
    </ErrorBoundary>,
  );
  fireEvent.click(await screen.findByText('GO BACK'));
  expect(onBack).toHaveBeenCalledOnce();
  fireEvent.click(screen.getByText('RETRY'));
  await screen.findByText('Loaded');
});

test('a download on a silent connection counts as failed after a while, until it completes', async () => {
  vi.useFakeTimers();
  let complete = (_: () => string) => {};
  const Screen = loadLater(() => new Promise<() => string>((resolve) => (complete = resolve)));
  render(<Screen />);
  await act(() => vi.advanceTimersByTimeAsync(15_000));
  screen.getByText('No Internet Connection');
  await act(async () => complete(() => 'Loaded'));
  screen.getByText('Loaded');
});
