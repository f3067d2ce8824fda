import { ChangeNotifier } from '#/core/ChangeNotifier';
import { IDENTITY_PROVIDERS, TOKEN_PROVIDER_KEY, USER_ID_KEY } from '#/core/constants/names';
import type { Store } from '#/platform/store/types';
import { getLogger } from '#/runtime/logging/getLogger';

export type TokenProviderName = keyof typeof IDENTITY_PROVIDERS;

interface TokenProvider {
  token(rejected?: string): Promise<string | undefined>;
  revoke(): Promise<void>;
}

export interface TokenManagerOptions {
  storage: Pick<Store, 'get' | 'set' | 'remove'>;
  providers: Record<TokenProviderName, TokenProvider>;
}

const logger = getLogger('TokenManager');

export class TokenSource {
  private options: TokenManagerOptions | undefined;
  private readonly refusals = new ChangeNotifier();

  /** Subscribes to signs that the session has ended. Returns an unsubscribe function. */
  readonly onRefused = this.refusals.subscribe;

  configure(options: TokenManagerOptions): void {
    this.options = options;
  }

  /** Returns the signed-in user's token, or null. Never rejects. */
  async getToken(): Promise<string | null> {
    try {
      return (await this.readToken()) ?? null;
    } catch (error) {
      logger.error(`getToken error: ${error}`);
      return null;
    }
  }

  /**
   * Like `getToken`, but rejects if the user's token cannot be renewed. Pass a token that the service has rejected to
   * get a newer one.
   */
  async readToken(rejected?: string): Promise<string | undefined> {
    const name = await this.provider();
    const token = name && (await this.options?.providers[name].token(rejected));
    if (name && !token) this.reportRefusal();
    return token;
  }

  /** Call when the service refuses a request of the signed-in user. The object may belong to someone else. */
  reportRefusal(): void {
    this.refusals.notify();
  }

  /** Returns the provider that signed the user in. */
  async provider(): Promise<TokenProviderName | undefined> {
    const name = await this.options?.storage.get(TOKEN_PROVIDER_KEY);
    return Object.values(IDENTITY_PROVIDERS).find((known) => known === name);
  }

  async setProvider(name: TokenProviderName): Promise<void> {
    await this.options?.storage.set(TOKEN_PROVIDER_KEY, name);
  }

  /** Returns the id of the signed-in user, also while the service is unreachable. */
  async userID(): Promise<string | undefined> {
    return this.options?.storage.get(USER_ID_KEY);
  }

  async setUserID(id: string): Promise<void> {
    await this.options?.storage.set(USER_ID_KEY, id);
  }

  /** Removes the user and all tokens from the device. */
  async revoke(): Promise<void> {
    if (!this.options) return;
    const { storage, providers } = this.options;
    await Promise.all([storage.remove(TOKEN_PROVIDER_KEY), storage.remove(USER_ID_KEY)]);
    await Promise.all(Object.values(providers).map((provider) => provider.revoke()));
  }
}

/** The app's single token source. */
export const TokenManager = new TokenSource();
