export interface GoogleConfig {
  webClientId: string;
  iosClientId: string;
  /** The page on which a user chooses the account; the addresses under it renew and revoke. */
  url: string;
}

/** Signing in with a Google account. */
export interface Google {
  readonly isAvailable: boolean;
  configure(config: GoogleConfig): Promise<void>;
  /** False when the user changed their mind. */
  signIn(): Promise<boolean>;
  /** A token that is still good; none when nobody is signed in, or no longer. Fails when it cannot be renewed now. */
  token(): Promise<string | undefined>;
  revoke(): Promise<void>;
}
