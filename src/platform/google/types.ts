interface GoogleConfig {
  webClientId: string;
  iosClientId: string;
  /** URL of the account chooser; the refresh and revoke endpoints are under it. */
  url: string;
}

/** Google sign-in. */
export interface Google {
  readonly isAvailable: boolean;
  configure(config: GoogleConfig): Promise<void>;
  /** False if the user cancelled. */
  signIn(): Promise<boolean>;
  /**
   * A valid token, or undefined when signed out. Renews the token if it is the one that the service has `rejected`.
   * Rejects if the refresh fails.
   */
  token(rejected?: string): Promise<string | undefined>;
  revoke(): Promise<void>;
}
