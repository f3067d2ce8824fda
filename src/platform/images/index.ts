import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import type { Images } from './types';

const pixels = (length: number) => Math.max(1, Math.round(length));

export const images: Images = {
  async size(uri) {
    const { width, height } = await ImageManipulator.manipulate(uri).renderAsync();
    return { width, height };
  },
  async crop(uri, region, to) {
    const image = ImageManipulator.manipulate(uri);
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
    const image = await ImageManipulator.manipulate(uri).renderAsync();
    const { base64 } = await image.saveAsync({ format: SaveFormat.JPEG, compress: 0.9, base64: true });
    if (!base64) throw new Error(`The image ${uri} could not be read.`);
    return base64;
  },
};
