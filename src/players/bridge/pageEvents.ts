import { VeskWebViewAnalytics } from '#/app/webview/VeskWebViewAnalytics';
import type { PageMessage } from '#/app/webview/WebViewInjector';
import { eventTypes } from '#/core/constants/names';
import type { Analytics } from '#/core/types/Analytics';
import { HostAppEvents, PlenoroToNimbrelEvent, WebViewAppEvents } from '#/host/appEvents';
import { device } from '#/platform/device';
import { permissions } from '#/platform/permissions';
import type { CheckpointResult, InputHandler, PayloadOf } from '#/runtime';
import type { InputEmitter } from '#/runtime/input/InputEmitter';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('webview');
const permissionsLog = new ChannelLogger('permissions');

const LOG_METHODS = ['debug', 'info', 'warn', 'error'] as const;

function eventScript(event: string, data: unknown): string {
  const detail = JSON.stringify({ event, data });
  log.debug(`Injecting WebView event ${event}, total payload size ${detail.length}`);
  const customEvent = `new CustomEvent(${JSON.stringify(PlenoroToNimbrelEvent)}, { detail: ${detail} })`;
  return `if (window && window.dispatchEvent) window.dispatchEvent(${customEvent});`;
}

function writePageLog({ level, channel, msg }: PayloadOf<'APP_EVENT_LOGGER'>): void {
  const method = LOG_METHODS[level];
  if (method) new ChannelLogger(channel)[method](msg);
}

function requestPermissions({ permission, title, reason }: PayloadOf<'REQUEST_PERMISSIONS'>): void {
  permissionsLog.info(`REQUESTING PERMISSION: ${permission} FOR: ${title}`);
  if (device.os !== 'android' || permission !== 'camera') return;
  permissions.request('camera', { title, message: reason }).then(
    (status) => permissionsLog.info(`camera permissions result: ${status}`),
    (error) => permissionsLog.error('The camera permission request failed', error),
  );
}

/** Forwards the app events of `emitter` into the page, and handles the page's inputs. Returns an unsubscribe function. */
export function connectPage(
  emitter: InputEmitter,
  runScript: (script: string) => void,
  onCheckpointSaved: (result: CheckpointResult) => void,
): () => void {
  const forwarders = Object.values(WebViewAppEvents).map((name): [string, InputHandler<never>] => [
    name,
    (data) => runScript(eventScript(name, data)),
  ]);
  const listeners: [string, InputHandler<never>][] = [
    ...forwarders,
    [HostAppEvents.LOGGING, writePageLog],
    [HostAppEvents.REQUEST_PERMISSIONS, requestPermissions],
    [HostAppEvents.SAVE_CHECKPOINT_RESPONSE, onCheckpointSaved],
  ];
  for (const [name, listener] of listeners) emitter.on(name, listener);
  return () => {
    for (const [name, listener] of listeners) emitter.remove(name, listener);
  };
}

interface MessageTargets {
  analytics: Analytics;
  emitter: InputEmitter;
  onRepublishable(): void;
}

/** Handles one message that the page posted. Throws if it is malformed. */
export function handlePageMessage(message: PageMessage, targets: MessageTargets): void {
  const { type, payload } = message;
  if (type === eventTypes.ANALYTICS_EVENT_TYPE) {
    VeskWebViewAnalytics.logFromWebViewEvent(message, targets.analytics);
  } else if (type === eventTypes.REPUBLISHABLE_EVENT_TYPE) {
    targets.onRepublishable();
  } else if (type === 'event' && typeof payload === 'string' && payload) {
    const input: { type: string; data?: unknown } = JSON.parse(payload);
    targets.emitter.emit(input.type, input.data);
  }
}
