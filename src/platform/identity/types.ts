export interface IdentityConfig {
  region: string;
  userPoolWebClientId: string;
  /** Where the service is; its own address for the region unless given. */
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

/** Who a user is. Every refusal is an `IdentityFailure`. */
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
  /** A token that is still good; none when nobody is signed in, or no longer. Fails when it cannot be renewed now. */
  token(): Promise<string | undefined>;
  /** Forgets the tokens at once, and has them refused from now on where the service can be reached. */
  signOut(): Promise<void>;
}
