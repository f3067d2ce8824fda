import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { replace } from '#/platform/testing/replace';
import { webPage } from '#/platform/webPage';
import { buildUserAgent } from './userAgent';
import { VeskWebViewAnalytics } from './VeskWebViewAnalytics';
import { type PageMessage, WebViewInjector } from './WebViewInjector';

const analytics = {
  logEvent: vi.fn(),
  setCurrentScreen: vi.fn(),
  setUserId: vi.fn(),
  setUserProperty: vi.fn(),
};

let posted: string[];

/** Simulates a page in the app's web view, with these injected values. */
const inPage = (injected?: unknown) =>
  replace(webPage, { userAgent: () => buildUserAgent('Browser'), injected: () => injected });
const inApp = () => replace(webPage, { userAgent: () => 'Browser' });

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  posted = [];
  replace(webPage, { post: (json) => posted.push(json) });
});
afterEach(() => {
  vi.useRealTimers();
});

test.each([
  ['Browser - Plenoro Mobile App', true],
  ['Plenoro Mobile App', true],
  ['Plenoro Mobile App 2', false],
])('detects the web view from the user agent %s', (userAgent, isWebView) => {
  replace(webPage, { userAgent: () => userAgent });
  expect(WebViewInjector.isWebView()).toBe(isWebView);
});

test('values are injected into the page, and the app is notified', async () => {
  inApp();
  const injector = new WebViewInjector();
  injector.set('Authorization', 'token');
  const { script, onMessage } = injector.getWebViewProps();
  const window: Record<string, unknown> = {};
  new Function('window', script)(window);
  const early = vi.fn();
  injector.onWebViewLoad(early);

  inPage(window.__WEBVIEW_INJECTED__);
  expect(new WebViewInjector().get('Authorization')).toBe('token');
  const ready = WebViewInjector.sendWebReady();
  await vi.advanceTimersByTimeAsync(200);
  await ready;
  expect(() => injector.getWebViewProps()).toThrow();

  inApp();
  expect(early).not.toHaveBeenCalled();
  onMessage(posted[0] ?? '');
  expect(early).toHaveBeenCalledOnce();
  const late = vi.fn();
  injector.onWebViewLoad(late);
  expect(late).toHaveBeenCalledOnce();
});

test('a page times out if its values are never injected', async () => {
  inPage();
  const settled = vi.fn();
  WebViewInjector.waitForInjectedValues().catch(settled);
  await vi.advanceTimersByTimeAsync(6000);
  expect(settled).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(200);
  expect(settled).toHaveBeenCalledWith(undefined);
});

test('malformed page messages are ignored', () => {
  inApp();
  const handle = vi.fn(() => {
    throw new Error('Unknown');
  });
  const { onMessage } = new WebViewInjector().getWebViewProps(handle);
  for (const json of ['no JSON', 'null', '{"type":"other"}']) onMessage(json);
  expect(handle).toHaveBeenCalledExactlyOnceWith({ type: 'other' });
});

test("the app logs its pages' analytics under prefixed names", () => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  inPage();
  const page = new VeskWebViewAnalytics();
  page.logEvent('open', { a: 1 });
  page.setCurrentScreen('space');
  page.setUserId('7');
  page.setUserProperty('kind', 'guest');
  const messages: PageMessage[] = posted.map((json) => JSON.parse(json));
  messages.push(
    { type: 'vesk_analytics' },
    { type: 'vesk_analytics', payload: '{"functionName":"constructor"}' },
  );

  inApp();
  for (const message of messages) VeskWebViewAnalytics.logFromWebViewEvent(message, analytics);
  expect(analytics.logEvent.mock.calls).toEqual([
    ['web_open', { a: 1 }, undefined],
    ['web_navigate', { screenName: 'space' }],
    ['web_set_user_id', { id: '7' }],
    ['web_set_user_property', { name: 'kind', value: 'guest' }],
    ['web_unknown_event_from_webview'],
    ['web_unknown_event_from_webview'],
  ]);
  expect(analytics.setUserId).not.toHaveBeenCalled();
});
