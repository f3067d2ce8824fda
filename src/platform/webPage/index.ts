import { FRAME_NAME } from './frameName';
import type { WebPage } from './types';

interface Window {
  name?: string;
  navigator?: { userAgent?: string };
  ReactNativeWebView?: { postMessage(text: string): void };
  parent?: Window;
  postMessage?(text: string, target: string): void;
}

const window = globalThis as unknown as Window & Record<string, unknown>;

export const webPage: WebPage = {
  userAgent: () =>
    window.name?.startsWith(FRAME_NAME)
      ? window.name.slice(FRAME_NAME.length)
      : (window.navigator?.userAgent ?? ''),
  injected: (name) => window[name],
  post(text) {
    if (window.ReactNativeWebView) window.ReactNativeWebView.postMessage(text);
    else (window.name?.startsWith(FRAME_NAME) ? window.parent : window)?.postMessage?.(text, '*');
  },
};
