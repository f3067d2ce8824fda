import { Emitter } from '#/platform/events/Emitter';
import { webPage } from '#/platform/webPage';
import { USER_AGENT_UNIQUE_STRING } from './userAgent';

export interface PageMessage {
  type: string;
  payload?: unknown;
}

const GLOBAL = '__WEBVIEW_INJECTED__';
const READY = 'WebView is ready';
const READY_MESSAGE = { type: 'web_view_injector', payload: READY };
const CHECK_INTERVAL_MS = 200;
const MAX_CHECKS = 31;

function injectedValues(): object {
  const injected = webPage.injected(GLOBAL);
  return (typeof injected === 'string' ? JSON.parse(injected) : injected) ?? {};
}

/**
 * Passes values from the app to the page in a web view, and messages back. Both sides use it; one instance serves one
 * web view.
 */
export class WebViewInjector extends Emitter<{ [READY]: [] }> {
  private readonly values = new Map<string, unknown>(
    WebViewInjector.isWebView() ? Object.entries(injectedValues()) : undefined,
  );
  private isLoaded = false;

  get(key: string): unknown {
    return this.values.get(key);
  }

  set(key: string, value: unknown): void {
    this.values.set(key, value);
  }

  /** Returns the web view props that inject the current values. */
  getWebViewProps(handle?: (message: PageMessage) => void, userAgent?: string) {
    WebViewInjector.assertIsHostApp();
    const values = JSON.stringify(Object.fromEntries(this.values));
    return {
      script: `window.${GLOBAL} = ${values}; void(0);`,
      userAgent,
      onMessage: (json: string) => {
        try {
          this.receive(JSON.parse(json), handle);
        } catch {
          // Malformed page messages are ignored.
        }
      },
    };
  }

  /** Calls the callback once the page has received its values; immediately if it already has. */
  onWebViewLoad(callback: () => void): void {
    WebViewInjector.assertIsHostApp();
    this.on(READY, callback);
    if (this.isLoaded) callback();
  }

  offWebViewLoad(callback: () => void): void {
    WebViewInjector.assertIsHostApp();
    this.off(READY, callback);
  }

  private receive(message: PageMessage, handle?: (message: PageMessage) => void): void {
    if (message.type !== READY_MESSAGE.type || message.payload !== READY) {
      handle?.(message);
      return;
    }
    this.isLoaded = true;
    this.emit(READY);
  }

  /** Whether this code runs inside one of the app's web views. */
  static isWebView(): boolean {
    return webPage.userAgent().endsWith(USER_AGENT_UNIQUE_STRING);
  }

  static assertIsHostApp(): void {
    if (WebViewInjector.isWebView()) throw new Error('Only available in the host app, not in a web view');
  }

  /** Posts a message from the page to the app. */
  static postEvent(message: PageMessage): void {
    webPage.post(JSON.stringify(message));
  }

  /** Rejects if the values have not arrived after six seconds. */
  static waitForInjectedValues(): Promise<void> {
    if (!WebViewInjector.isWebView() || webPage.injected(GLOBAL) !== undefined) return Promise.resolve();
    return new Promise((resolve, reject) => {
      let checks = 0;
      const timer = setInterval(() => {
        checks++;
        const isInjected = webPage.injected(GLOBAL) !== undefined;
        if (!isInjected && checks < MAX_CHECKS) return;
        clearInterval(timer);
        if (isInjected) resolve();
        else reject();
      }, CHECK_INTERVAL_MS);
    });
  }

  /** Notifies the app that the page has received its values. */
  static async sendWebReady(): Promise<void> {
    if (!WebViewInjector.isWebView()) return;
    await WebViewInjector.waitForInjectedValues();
    WebViewInjector.postEvent(READY_MESSAGE);
  }
}
