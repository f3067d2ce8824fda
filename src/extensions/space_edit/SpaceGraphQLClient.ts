import type { ApolloClient } from '@apollo/client';
import { ChannelLogger } from '#/runtime';

const NO_SPACE = 'nospace';

/** The base of the clients that read and write one space's record. */
export abstract class SpaceGraphQLClient {
  protected readonly spaceID: string;
  private readonly log: ChannelLogger;

  protected constructor(
    logChannel: string,
    private readonly client: ApolloClient | null | undefined,
    spaceID: string | null | undefined,
  ) {
    this.log = new ChannelLogger(logChannel);
    this.spaceID = spaceID ?? NO_SPACE;
  }

  /** Resolves to null without a client or a space. Rejects after logging a failure. */
  protected async read<Result>(
    failureMessage: string,
    send: (client: ApolloClient) => Promise<Result>,
  ): Promise<Result | null> {
    if (!this.client || this.spaceID === NO_SPACE) return null;
    try {
      return await send(this.client);
    } catch (error) {
      this.log.error(failureMessage, error);
      throw error;
    }
  }

  /** Resolves to null without a client or a space, and after a failure. */
  protected write<Result>(...request: Parameters<typeof this.read<Result>>): Promise<Result | null> {
    return this.read(...request).catch(() => null);
  }
}
