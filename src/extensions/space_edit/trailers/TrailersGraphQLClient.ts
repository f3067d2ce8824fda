import type { ApolloClient } from '@apollo/client';
import { TrailerDocuments } from '../documents';
import { SpaceGraphQLClient } from '../SpaceGraphQLClient';
import { parseTrailerRecord, type StoredClip } from './trailerRecord';

/** Reads and writes a space's `trailerPath`. */
export class TrailersGraphQLClient extends SpaceGraphQLClient {
  constructor(client: ApolloClient | null | undefined, spaceID?: string | null) {
    super('trailers-api', client, spaceID);
  }

  getTrailerPathData(): Promise<StoredClip[] | null> {
    return this.request('Trailer path load failed', async (client) => {
      const { data } = await client.query({
        query: TrailerDocuments.SpaceByID,
        variables: { id: this.spaceID },
      });
      return parseTrailerRecord(data?.getSpaceByID?.node?.trailerPath);
    });
  }

  setTrailerPathData(trailerPath: string) {
    const input = { id: this.spaceID, trailerPath };
    return this.request('Trailer path save failed', (client) =>
      client.mutate({ mutation: TrailerDocuments.SpaceUpdate, variables: { input } }),
    );
  }
}
