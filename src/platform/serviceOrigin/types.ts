/** The default service origin, used when the build does not configure one. */
export interface ServiceOrigin {
  /** Scheme, host and port, without a trailing slash. */
  readonly url: string;
  /** The origin of the web app and its viewer page. It differs from `url` only under the development server. */
  readonly webUrl: string;
}
