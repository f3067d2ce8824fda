import { act, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { replace } from '#/platform/testing/replace';
import { bugReports } from '#/platform/vendors/bugReports';
import { InAppBugReportContext, InAppBugReportContextContainer } from './InAppBugReportContext';

const tree = (settingsStr: string) => (
  <InAppBugReportContextContainer
    instaBugKey="key"
    deviceInfoStr="{}"
    settingsStr={settingsStr}
    otaVersion=""
    shakingThresholdAndroid={1000}
  >
    <InAppBugReportContext.Consumer>
      {({ initialized, inAppBugReport }) => `${initialized} ${inAppBugReport !== undefined}`}
    </InAppBugReportContext.Consumer>
  </InAppBugReportContextContainer>
);

test('starts once and keeps its attributes current', async () => {
  const setUserAttribute = vi.fn();
  const start = vi.fn();
  replace(bugReports, { isAvailable: () => true, start, setUserAttribute });
  const view = render(tree('a'));
  await view.findByText('true true');
  await act(async () => view.rerender(tree('b')));
  expect(start).toHaveBeenCalledOnce();
  expect(setUserAttribute.mock.calls).toEqual([
    ['DeviceInfo', '{}'],
    ['FlagsAttribute', 'a'],
    ['otaVersion', ''],
    ['FlagsAttribute', 'b'],
  ]);
});

test('a build without the form has no reports', () => {
  render(tree('a')).getByText('false false');
});
