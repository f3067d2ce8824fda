import { act, fireEvent, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { GlobalLogger } from '#/runtime/logging/GlobalLogger';
import { DebugScreen } from './DebugScreen';
import { formatLogs } from './LogsPage';
import { NetworkStateTracker } from './NetworkStateTracker';

test('logs show objects as JSON, including values that JSON cannot represent', () => {
  const circular: Record<string, unknown> = { a: 1 };
  circular.self = circular;
  const text = formatLogs([
    { timestamp: 0, items: ['text', { a: [1] }, new TypeError('No device'), circular] },
  ]);
  const items = text.split('\n\n').map((line) => line.replace(/^\[.*?\]: /, ''));
  expect(items).toEqual(['text', '{"a":[1]}', 'TypeError: No device', '{"a":1,"self":"[circular]"}', '']);
});

test('logs are a snapshot taken on open, while counters update live', async () => {
  const toggle = vi.fn();
  const tree = (visible: boolean) => <DebugScreen visible={visible} toggle={toggle} />;
  GlobalLogger.addLog(['before']);
  const view = render(tree(true));
  act(() => {
    GlobalLogger.addLog(['while open']);
    NetworkStateTracker.emitter.emit('bufferedSyncs', new Map([[3, 12]]));
  });
  view.getByText(/before/);
  view.getByText(/Actor 3: 12/);
  expect(view.queryByText(/while open/)).toBeNull();

  fireEvent.click(view.getByTestId('debug_close'));
  fireEvent.keyDown(window, { key: 'Escape' });
  expect(toggle).toHaveBeenCalledTimes(2);
  view.rerender(tree(false));
  expect(view.queryByTestId('debug_screen')).toBeNull();
  view.rerender(tree(true));
  view.getByText(/while open/);
});
