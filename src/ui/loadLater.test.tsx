import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { loadLater } from './loadLater';
import { ErrorBoundary } from './screens/ErrorBoundary';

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
