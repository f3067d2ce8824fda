/** Where the script runs. */
export interface Environment {
  /** In the phone app itself, not in a page. */
  isNativeApp(): boolean;
  /** In a web page. */
  isWebView(): boolean;
  /** In a web page that the phone app shows. */
  isWebViewUnderNativeApp(): boolean;
  /** In a page whose URL enables debugging. */
  isDevelopment(): boolean;
}
