export interface IdentityConfig {
  region: string;
  userPoolWebClientId: string;
  /** Service URL; defaults to the regional endpoint. */
  endpoint?: string;
}

export interface NewAccount {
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
  /** Makes an account and sends it a code. */
  signUp(account: NewAccount): Promise<void>;
  /** Proves with that code that the address or number is the user's own. */
  confirm(username: string, code: string): Promise<void>;
  /** Sends another code to an account that is not confirmed yet. */
  resend(username: string): Promise<void>;
  /** Signs in with a password, or sends a one-time code that is to be answered. */
  signIn(username: string, password?: string): Promise<'signedIn' | 'challenge'>;
  answer(code: string): Promise<void>;
  /** The user whose tokens are kept here. */
  current(): Promise<IdentityUser | undefined>;
  /** A valid token, or undefined when signed out. Rejects if the refresh fails. */
  token(): Promise<string | undefined>;
  /** Clears the tokens immediately and revokes them if the service is reachable. */
  signOut(): Promise<void>;
}
