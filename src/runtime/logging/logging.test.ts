import { expect, onTestFinished, test, vi } from 'vitest';
import { environment } from '#/platform/environment';
import { replace } from '#/platform/testing/replace';
import { crash } from '#/platform/vendors/crash';
import type { CrashReport } from '#/platform/vendors/crash/types';
import { setWarningHandler } from '#/renderer/reportWarning';
import { BugsnagLogClientInterface } from './BugsnagLogClientInterface';
import { ConsoleLogClientInterface } from './ConsoleLogClientInterface';
import { DisabledLog, getKzLogger, setCurrentLogger } from './currentLogger';
import { FireBaseLoggingClientInterface } from './FireBaseLoggingClientInterface';
import { GlobalLogger } from './GlobalLogger';
import { getLogger } from './getLogger';
import { initLogging, Log } from './initLogging';
import { inspect } from './inspect';
import { LoggingLevel, levelName } from './LoggingLevel';
import { log } from './log';

function loggedLevels(minLevel: string | number): string[] {
  const seen: string[] = [];
  const logger = new Log(minLevel, [{ message: (level) => seen.push(levelName(level) ?? '') }]);
  for (const level of ['debug', 'info', 'warn', 'error'] as const) logger[level]('Scene', 'line');
  return seen;
}

test.each([
  ['debug', false, ['info', 'warn', 'error']],
  ['debug', true, ['debug', 'info', 'warn', 'error']],
  ['warning', false, ['warn', 'error']],
  ['warn', false, []],
  [0, false, ['info', 'warn', 'error']],
  [-2, true, ['debug', 'info', 'warn', 'error']],
  [9, true, []],
])('minimum level %s, development %s', (minLevel, development, passed) => {
  replace(environment, { isDevelopment: () => development });
  expect(loggedLevels(minLevel)).toEqual(passed);
});

test('a logger created early writes once logging is set up, and one call removes a client added twice', () => {
  onTestFinished(() => {
    setCurrentLogger(new DisabledLog());
    setWarningHandler((message, error) => console.warn(message, error));
  });
  log.error('dropped');
  const client = { message: vi.fn() };
  initLogging('info', [client, client]);
  log.warn('lost', 3);
  expect(client.message.mock.calls).toEqual(Array(2).fill([LoggingLevel.WARNING, 'Nimbrel', 'lost', 3]));
  getKzLogger().removeBackend(client);
  log.warn('unseen');
  expect(client.message).toHaveBeenCalledTimes(2);
});

test('an error is logged as an event of at most 900 characters, and analytics failures are ignored', async () => {
  const logEvent = vi.fn();
  const client = new FireBaseLoggingClientInterface({ logEvent }, false);
  const { INFO, WARNING, ERROR } = LoggingLevel;
  client.message(WARNING, 'Net', 'unseen');
  client.message(ERROR, 'Net', 'lost');
  client.message(ERROR, 'Net', 'lost', 1, 'x');
  client.message(ERROR, 'Net', { code: 7 });
  client.message(ERROR, undefined, 'y'.repeat(1000));
  expect(logEvent.mock.calls.map(([, event]) => event.message)).toEqual([
    'Netlost[]',
    'Netlost[1,"x"]',
    '{"code":7}[]',
    'y'.repeat(900),
  ]);

  const rejected = vi.fn();
  process.on('unhandledRejection', rejected);
  logEvent.mockRejectedValueOnce(new Error('offline')).mockImplementationOnce(() => {
    throw new Error('not ready');
  });
  client.message(ERROR, 'Net', 'a');
  client.message(ERROR, 'Net', 'b');
  new FireBaseLoggingClientInterface({ logEvent }, true).message(INFO, 'Net', 'c');
  await new Promise(setImmediate);
  process.off('unhandledRejection', rejected);
  expect(rejected).not.toHaveBeenCalled();
});

test('the crash reporter receives errors as reports and earlier messages as breadcrumbs', () => {
  const reports: CrashReport[] = [];
  const breadcrumbs: string[] = [];
  replace(crash, {
    createReporter: () => ({
      report(error, beforeSend) {
        const report: CrashReport = { error, severity: 'info' };
        beforeSend?.(report);
        reports.push(report);
      },
      breadcrumb: (text) => breadcrumbs.push(text),
    }),
  });
  const client = new BugsnagLogClientInterface();
  const error = new Error('broken');
  client.message(LoggingLevel.DEBUG, 'Net', 'unseen');
  client.message(LoggingLevel.WARNING, 'Net', 'lost', 3);
  client.message(LoggingLevel.ERROR, undefined, error);
  client.message(LoggingLevel.ERROR, 'Net', { code: 7 }, 'more');
  expect(breadcrumbs).toEqual(['Net - lost - 3']);
  expect(reports).toEqual([
    { error, severity: 'error' },
    { error: new Error('{"code":7}'), severity: 'error', metadata: { channel: 'Net', metaData: ['more'] } },
  ]);
  expect(reports[0]?.error).toBe(error);
});

test('logs to the console and the debug screen', () => {
  const consoleLog = vi.spyOn(console, 'log').mockImplementation(() => {});
  const client = new ConsoleLogClientInterface();
  client.message(LoggingLevel.INFO, 'Scene', 'ready', 1);
  getLogger('Comments').error(new Error('gone'));
  expect(consoleLog.mock.calls).toEqual([['info: [Scene]: ready', 1], ['[Comments] Error: gone']]);
  consoleLog.mockRestore();

  for (let i = 0; i < 200; i++) GlobalLogger.addLog([i]);
  GlobalLogger.addLog(['last']);
  const items = GlobalLogger.getLogs().map((entry) => entry.items[0]);
  expect([items.length, items[0], items.at(-1)]).toEqual([200, 1, 'last']);
});

test('any value can be formatted', () => {
  const circular: Record<string, unknown> = { error: new Error('x') };
  circular.self = circular;
  circular.twice = [circular.error, { a: 1 }];
  const broken = {
    toJSON() {
      throw new Error('never');
    },
  };
  expect([circular, new Map([[1, 2n]]), undefined, broken].map(inspect)).toEqual([
    '{"error":"Error: x","self":"[circular]","twice":["Error: x",{"a":1}]}',
    '[[1,"2"]]',
    'undefined',
    '[object Object]',
  ]);
});
