import type { ApolloClient } from '@apollo/client';
import { CropDocuments } from '../documents';
import { SpaceGraphQLClient } from '../SpaceGraphQLClient';

/** Reads and writes a space's `crop`, and requests capture assets from it. */
export class MeshCropGraphQLClient extends SpaceGraphQLClient {
  constructor(client: ApolloClient | null | undefined, spaceID?: string | null) {
    super('mesh-crop-api', client, spaceID);
  }

  /** Reads the service's value, never a cached one. Rejects on failure. */
  getCropData(): Promise<string | null> {
    return this.read('Crop load failed', async (client) => {
      const { data } = await client.query({
        query: CropDocuments.SpaceByID,
        variables: { id: this.spaceID },
        fetchPolicy: 'network-only',
      });
      return data?.getSpaceByID?.node?.crop ?? null;
    });
  }

  setCropData(crop: string) {
    const input = { id: this.spaceID, crop };
    return this.write('Crop save failed', (client) =>
      client.mutate({ mutation: CropDocuments.SpaceUpdate, variables: { input } }),
    );
  }

  createCaptureAssetForSpace(name: string, processParameters: string) {
    const variables = { spaceId: this.spaceID, name, processParameters };
    return this.write('Create Capture Asset Failed', (client) =>
      client.mutate({ mutation: CropDocuments.createCaptureAssetForSpace, variables }),
    );
  }
}
