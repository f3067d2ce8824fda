/** Detects the JavaScript host environment. */
export interface Environment {
  /** In React Native, not in a web page. */
  isNativeApp(): boolean;
  /** In a web page. */
  isWebView(): boolean;
  /** In a web view of the native app. */
  isWebViewUnderNativeApp(): boolean;
  /** In a page whose URL enables debugging. */
  isDevelopment(): boolean;
}
