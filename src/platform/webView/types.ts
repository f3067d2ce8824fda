import type { ReactNode, Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface WebViewHandle {
  /** Runs a script in the current page, unless that belongs to another site. */
  runScript(script: string): void;
}

export interface WebViewError {
  domain: string;
  code: number;
  description: string;
}

export interface WebViewProps {
  uri: string;
  /** On a phone, appended to the system's. */
  userAgent?: string;
  /** Runs in every page of the same origin that is loaded. */
  script?: string;
  /** Receives messages that the page posts. On phones, those of other origins are dropped. */
  onMessage?: (text: string) => void;
  /** Whether the page may navigate to a URL. On web, called only for links in pages that are given scripts. */
  shouldLoad?: (url: string) => boolean;
  /** Shown until the first page has loaded. */
  loading?: ReactNode;
  /** Shown in place of a page that could not be loaded. */
  renderError?: (error: WebViewError, retry: () => void) => ReactNode;
  /** Shown under a page that may stay blank without an error: a browser does not report that a site refuses frames. */
  blankPageHint?: ReactNode;
  /** The most that the page's text grows with the system's text size. Only Android's web view scales it. */
  maxFontScale?: number;
  scrollEnabled?: boolean;
  testID?: string;
  style?: StyleProp<ViewStyle>;
  ref?: Ref<WebViewHandle>;
}
