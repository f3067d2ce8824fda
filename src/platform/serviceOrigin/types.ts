/** Where the service is when no setting of the build names it. */
export interface ServiceOrigin {
  /** Scheme, host and port, without a slash at the end. */
  readonly url: string;
}
