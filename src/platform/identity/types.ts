export interface IdentityConfig {
  region: string;
  userPoolWebClientId: string;
  /** Service URL; defaults to the regional endpoint. */
  endpoint?: string;
}

interface NewAccount {
  username: string;
  password: string;
  email?: string;
  phone?: string;
}

export interface IdentityUser {
  attributes: { sub: string; email?: string; phone_number?: string };
  groups: string[];
}

/** Authentication. Rejects with `IdentityFailure`. */
export interface Identity {
  configure(config: IdentityConfig): void;
  /** Creates an account and sends a confirmation code. */
  signUp(account: NewAccount): Promise<void>;
  /** Confirms the email address or phone number with that code. */
  confirm(username: string, code: string): Promise<void>;
  /** Resends the code for an unconfirmed account. */
  resend(username: string): Promise<void>;
  /** Signs in with a password, or sends a one-time code for `respondToChallenge`. */
  signIn(username: string, password?: string): Promise<'signedIn' | 'challenge'>;
  respondToChallenge(code: string): Promise<void>;
  /** The signed-in user, read from the stored tokens. */
  current(): Promise<IdentityUser | undefined>;
  /**
   * A valid token, or undefined when signed out. Renews the token if it is the one that the service has `rejected`.
   * Rejects if the refresh fails.
   */
  token(rejected?: string): Promise<string | undefined>;
  /** Clears the tokens immediately and revokes them if the service is reachable. */
  signOut(): Promise<void>;
}
