import { messageOf } from '#/core/messageOf';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('UploadImage');

type AssetClient = Pick<HalcyraClient, 'createAsset'>;

/** Stores a base64 image on the service. Resolves to its key. */
export async function createImageAsset(
  client: AssetClient | null | undefined,
  asset: string,
): Promise<string> {
  const response = await client?.createAsset({
    name: 'image',
    description: 'uploaded image',
    type: 'base64',
    asset,
  });
  if (!response?.s3_key) throw new Error('The response has no asset key.');
  return String(response.s3_key);
}

/** Like `createImageAsset`, but tries twice and resolves to "" if both attempts fail. */
export async function uploadImage(client: AssetClient, asset: string): Promise<string> {
  // Only messages are logged: the client's errors can carry the Authorization header.
  try {
    return await createImageAsset(client, asset);
  } catch (error) {
    log.error(`Error during image upload: ${messageOf(error)}`);
    log.info('uploadFile - failed with error, try to refresh token.');
  }
  try {
    // The client fetches the current token before every request.
    const key = await createImageAsset(client, asset);
    log.info('uploadFile - upload after refresh token success!');
    log.info('uploadFile - Success upload image after refresh token.');
    return key;
  } catch (error) {
    log.error(`Error during image upload retry: ${messageOf(error)}`);
    log.info('uploadFile - refresh token failed.');
    return '';
  }
}
