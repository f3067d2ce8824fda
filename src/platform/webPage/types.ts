/** A page's bridge to the app that hosts it in a web view. */
export interface WebPage {
  /** "" outside a page. */
  userAgent(): string;
  /** A global that the app injected into the page. */
  injected(name: string): unknown;
  /** Posts a message to the host app, or to the page itself if there is none. */
  post(text: string): void;
}
