import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import { files } from '../files';
import type { Images } from './types';

const FILE = 'file://';

async function open(uri: string) {
  return ImageManipulator.manipulate(uri.startsWith(FILE) ? await files.url(uri.slice(FILE.length)) : uri);
}

const pixels = (length: number) => Math.max(1, Math.round(length));

export const images: Images = {
  async size(uri) {
    const { width, height } = await (await open(uri)).renderAsync();
    return { width, height };
  },
  async crop(uri, region, to) {
    const image = await open(uri);
    image.crop({
      originX: Math.round(region.x),
      originY: Math.round(region.y),
      width: pixels(region.width),
      height: pixels(region.height),
    });
    image.resize({ width: pixels(to.width), height: pixels(to.height) });
    const { uri: cropped } = await (await image.renderAsync()).saveAsync({ format: SaveFormat.JPEG });
    return cropped;
  },
  async readBase64(uri) {
    const image = await (await open(uri)).renderAsync();
    const { base64 } = await image.saveAsync({ format: SaveFormat.JPEG, compress: 0.9, base64: true });
    if (!base64) throw new Error(`The image ${uri} could not be read.`);
    return base64;
  },
};
