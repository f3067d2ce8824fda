import { images } from '#/platform/images';
import { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { getLogger } from '#/runtime/logging/getLogger';
import { refusalOf, SIGN_UP_TEXTS } from '../refusals';
import { defaultPicture } from './defaultPicture';

const SIZE = { width: 300, height: 300 };
const PHOTO_TEXTS = { ...SIGN_UP_TEXTS, other: 'Your photo did not get through. Please try again.' };
const logger = getLogger('UploadImage');

/** The middle of a picture as a square. */
async function readSquare(uri: string): Promise<string> {
  const { width, height } = await images.size(uri);
  const side = Math.min(width, height);
  const middle = { x: (width - side) / 2, y: (height - side) / 2, width: side, height: side };
  return images.readBase64(await images.crop(uri, middle, SIZE));
}

/** Sends a person's picture, or the common one, and answers the address that their record then holds. */
export async function uploadPicture(uri?: string): Promise<string> {
  try {
    const asset = uri ? await readSquare(uri) : defaultPicture;
    const reply = await HalcyraClient.getSingleton()?.createAsset({
      name: 'image',
      description: 'uploaded image',
      type: 'base64',
      asset,
    });
    if (!reply?.s3_key) throw new Error('The service gave no address.');
    return reply.s3_key;
  } catch (error) {
    logger.error(`Error during image upload: ${error}`);
    throw refusalOf(error, uri ? PHOTO_TEXTS : SIGN_UP_TEXTS);
  }
}
