import { files } from '../files';
import type { ImageSize, Images } from './types';

const FILE = 'file://';

async function load(uri: string): Promise<HTMLImageElement> {
  const image = new Image();
  // Reading a cross-origin image requires CORS.
  image.crossOrigin = 'anonymous';
  image.src = uri.startsWith(FILE) ? await files.url(uri.slice(FILE.length)) : uri;
  try {
    await image.decode();
  } catch {
    throw new Error('This file is not an image that the browser can read.');
  }
  return image;
}

const pixels = (length: number) => Math.max(1, Math.round(length));

function drawToCanvas(
  image: HTMLImageElement,
  region: ImageSize & { x: number; y: number },
  to: ImageSize,
): HTMLCanvasElement {
  const [width, height] = [pixels(to.width), pixels(to.height)];
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const context = canvas.getContext('2d');
  if (!context) throw new Error('The image could not be read.');
  // JPEG has no alpha: transparent pixels would turn black.
  context.fillStyle = '#fff';
  context.fillRect(0, 0, width, height);
  context.drawImage(image, region.x, region.y, region.width, region.height, 0, 0, width, height);
  return canvas;
}

export const images: Images = {
  async size(uri) {
    const { naturalWidth: width, naturalHeight: height } = await load(uri);
    return { width, height };
  },
  async crop(uri, region, to) {
    const canvas = drawToCanvas(await load(uri), region, to);
    const blob = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', 0.9));
    if (!blob) throw new Error('The image could not be encoded.');
    return URL.createObjectURL(blob);
  },
  async readBase64(uri) {
    const image = await load(uri);
    const size = { width: image.naturalWidth, height: image.naturalHeight };
    const canvas = drawToCanvas(image, { x: 0, y: 0, ...size }, size);
    return canvas.toDataURL('image/jpeg', 0.9).split(',', 2)[1] ?? '';
  },
};
