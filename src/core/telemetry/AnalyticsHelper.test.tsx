import { render } from '@testing-library/react';
import { Text } from 'react-native';
import { expect, test, vi } from 'vitest';
import { replace } from '#/platform/testing/replace';
import { performanceMonitor } from '#/platform/vendors/performance';
import { AnalyticsHelper } from './AnalyticsHelper';

test('failing analytics do not break the screen, and a trace stops even if the screen unmounts before it starts', async () => {
  const stop = vi.fn(async () => {});
  let begin = () => {};
  const started = new Promise<void>((resolve) => {
    begin = resolve;
  });
  replace(performanceMonitor, {
    async startTrace(name) {
      expect(name).toBe('feed');
      await started;
      return { stop };
    },
  });
  const setCurrentScreen = vi.fn(() => {
    throw new Error('Unavailable');
  });
  const analytics = { logEvent: vi.fn(), setCurrentScreen, setUserId: vi.fn(), setUserProperty: vi.fn() };
  const view = render(
    <>
      <Text>Here</Text>
      <AnalyticsHelper analytics={analytics} screenName="feed" trace="true" />
    </>,
  );
  view.getByText('Here');
  expect(setCurrentScreen).toHaveBeenCalledWith('feed');
  view.unmount();
  begin();
  await vi.waitFor(() => expect(stop).toHaveBeenCalledOnce());
});
