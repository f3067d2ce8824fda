import type { ApolloClient } from '@apollo/client';
import { TrailerDocuments } from '../documents';
import { SpaceGraphQLClient } from '../SpaceGraphQLClient';

/** Reads and writes a space's `trailerPath`. */
export class TrailersGraphQLClient extends SpaceGraphQLClient {
  constructor(client: ApolloClient | null | undefined, spaceID?: string | null) {
    super('trailers-api', client, spaceID);
  }

  /** Reads the service's value, never a cached one. Rejects on failure. */
  getTrailerPathData(): Promise<string | null> {
    return this.read('Trailer path load failed', async (client) => {
      const { data } = await client.query({
        query: TrailerDocuments.SpaceByID,
        variables: { id: this.spaceID },
        fetchPolicy: 'network-only',
      });
      return data?.getSpaceByID?.node?.trailerPath ?? null;
    });
  }

  setTrailerPathData(trailerPath: string) {
    const input = { id: this.spaceID, trailerPath };
    return this.write('Trailer path save failed', (client) =>
      client.mutate({ mutation: TrailerDocuments.SpaceUpdate, variables: { input } }),
    );
  }
}
