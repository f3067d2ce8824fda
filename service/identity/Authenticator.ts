import type { IncomingMessage } from 'node:http';
import { forbidden } from '../errors';
import { welcome } from '../seed';
import type { Store } from '../store/Store';
import type { Tokens } from './Tokens';

export interface SignedInUser {
  /** Empty for an anonymous user. */
  userID: string;
  sessionID: string;
}

/** Authenticates requests. */
export class Authenticator {
  constructor(
    private readonly store: Store,
    private readonly tokens: Tokens,
  ) {}

  /** Returns the user ID, or "" for an anonymous request. Throws if the token is invalid. */
  async authenticate({ headers }: Pick<IncomingMessage, 'headers'>): Promise<string> {
    return (await this.identify(headers.authorization)).userID;
  }

  async identify(token: string | undefined): Promise<SignedInUser> {
    if (!token || token === 'ANONYMOUS') return { userID: '', sessionID: '' };
    const caller = await this.tokens.check(token);
    if (!caller) throw forbidden('Your sign-in is no longer valid.');
    this.ensureUser(caller.accountID);
    return { userID: caller.accountID, sessionID: caller.sessionID };
  }

  /** Whether the user is still signed in. A session outlives its tokens. */
  isSignedIn({ sessionID }: SignedInUser): boolean {
    return this.tokens.isActive(sessionID);
  }

  async requireSignedIn(request: IncomingMessage): Promise<string> {
    const id = await this.authenticate(request);
    if (!id) throw forbidden('Sign in first.');
    return id;
  }

  /** Creates the user row on the account's first request. */
  private ensureUser(id: string): void {
    const { store } = this;
    if (store.get('SELECT 1 FROM users WHERE id = :id', { id })) return;
    store.transaction(() => {
      store.insert('users', { id, createdAt: store.time() });
      welcome(store, id);
    });
  }
}
