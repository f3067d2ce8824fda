/** The page that the app runs in, where there is one. */
export interface Page {
  /** True in the outer page of a monitor, which only shows the app in a frame. */
  readonly isFrame: boolean;
  /** The URL pathname; "" on native. */
  readonly path: string;
  /** The query string of the page's URL with its "?", not decoded. A phone has none. */
  readonly search: string;
  /** The element that the app draws itself into. On a phone the system names it when it starts the app. */
  readonly root?: HTMLElement;
}
