import { VeskWebViewAnalytics } from '#/app/webview/VeskWebViewAnalytics';
import { WebViewInjector } from '#/app/webview/WebViewInjector';
import { eventTypes } from '#/core/constants/names';
import type { FlagValues } from '#/core/flags/flagSet';
import { HostAppEvents, PlenoroToNimbrelEvent, WebViewAppEvents } from '#/host/appEvents';
import { EXPLORE_ATTACHMENTS_GLOBAL } from '#/players/mapData/attachmentNames';
import { objectOf, stringOf } from '#/renderer/states';
import type { LayerSettings } from '#/runtime';
import { inspect } from '#/runtime/logging/inspect';
import { LoggingLevel } from '#/runtime/logging/LoggingLevel';
import type { LogClient } from '#/runtime/logging/types';
import { log } from './log';

export interface AppEvent {
  event: string;
  data: unknown;
}

const APP_EVENTS: ReadonlySet<unknown> = new Set(Object.values(WebViewAppEvents));
const JWT = /\beyJ[\w-]+\.[\w-]+\.[\w-]*/g;

/** The page's end of the channel to the app. In a page that was opened directly it has no values and posts nothing. */
export class AppBridge implements LogClient {
  isInApp = WebViewInjector.isWebView();
  private isInitialSpace = true;
  private readonly analytics = new VeskWebViewAnalytics();

  /** Waits for the app's start-up values. Without them the page continues as if it was opened directly. */
  async connect(): Promise<void> {
    try {
      await WebViewInjector.sendWebReady();
    } catch {
      log.warn('The app sent no start-up values');
      this.isInApp = false;
    }
  }

  onEvent(listener: (event: AppEvent) => void): void {
    window.addEventListener(PlenoroToNimbrelEvent, (domEvent) => {
      const { event, data } = objectOf((domEvent as CustomEvent).detail);
      if (this.isInApp && APP_EVENTS.has(event)) listener({ event: event as string, data });
    });
  }

  /** Read for each request, because the app replaces a token that expires. */
  token(): string | undefined {
    return stringOf(this.value('Authorization')) || undefined;
  }

  flags(): Partial<FlagValues> {
    return objectOf(this.value('FeatureFlags'));
  }

  layerSettings(): Partial<LayerSettings> {
    const settings: Partial<LayerSettings> = objectOf(this.value('LayerSettings'));
    if (!this.isInitialSpace) return { ...settings, isOwnSpace: false, editMode: false, canEdit: false };
    // The owner can edit even if the query for the user fails.
    return { ...settings, canEdit: settings.isOwnSpace === true };
  }

  /** The map ID of the initial space, if the app supplied it. */
  mapIDHint(): string | undefined {
    return (this.isInitialSpace && stringOf(objectOf(this.value('currentSpace')).mapID)) || undefined;
  }

  /** Drops the values that apply only to the initial space. */
  leaveInitialSpace(): void {
    this.isInitialSpace = false;
    Reflect.deleteProperty(window, EXPLORE_ATTACHMENTS_GLOBAL);
  }

  /** Sends an input of `HostAppEvents`. */
  emit(type: string, data: unknown): void {
    if (this.isInApp) WebViewInjector.postEvent({ type: 'event', payload: JSON.stringify({ type, data }) });
  }

  makeRepublishable(): void {
    if (this.isInApp) WebViewInjector.postEvent({ type: eventTypes.REPUBLISHABLE_EVENT_TYPE });
  }

  logEvent(name: string, parameters?: unknown): void {
    if (this.isInApp) this.analytics.logEvent(name, parameters);
  }

  message(level: number, channel: string | undefined, ...parts: unknown[]): void {
    if (level < LoggingLevel.WARNING) return;
    const text = parts.map((part) => (typeof part === 'string' ? part : inspect(part))).join(' ');
    this.emit(HostAppEvents.LOGGING, { level, channel, msg: text.replace(JWT, '[token]') });
  }

  private value(key: string): unknown {
    return this.isInApp ? new WebViewInjector().get(key) : undefined;
  }
}
