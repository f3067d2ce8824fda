/** What a page knows of the app whose web view shows it. */
export interface WebPage {
  /** "" outside of pages. */
  userAgent(): string;
  /** What the app has given the page under that name. */
  injected(name: string): unknown;
  /** Reaches the app, or only the page itself where no app shows it. */
  post(text: string): void;
}
