import type { ApolloClient } from '@apollo/client';
import { type CropRecord, parseCropRecord } from '#/runtime';
import { CropDocuments } from '../documents';
import { SpaceGraphQLClient } from '../SpaceGraphQLClient';

/** Reads and writes a space's `crop`, and requests capture assets from it. */
export class MeshCropGraphQLClient extends SpaceGraphQLClient {
  constructor(client: ApolloClient | null | undefined, spaceID?: string | null) {
    super('mesh-crop-api', client, spaceID);
  }

  getCropData(): Promise<CropRecord | null> {
    return this.request('Crop load failed', async (client) => {
      const { data } = await client.query({
        query: CropDocuments.SpaceByID,
        variables: { id: this.spaceID },
      });
      return parseCropRecord(data?.getSpaceByID?.node?.crop);
    });
  }

  setCropData(crop: string) {
    const input = { id: this.spaceID, crop };
    return this.request('Crop save failed', (client) =>
      client.mutate({ mutation: CropDocuments.SpaceUpdate, variables: { input } }),
    );
  }

  createCaptureAssetForSpace(name: string, processParameters: string) {
    const variables = { spaceId: this.spaceID, name, processParameters };
    return this.request('Create Capture Asset Failed', (client) =>
      client.mutate({ mutation: CropDocuments.createCaptureAssetForSpace, variables }),
    );
  }
}
