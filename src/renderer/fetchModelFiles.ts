import { fetchFile, fetchOptionalFile } from '#/loading/fetchFile';
import { FinalFailure } from '#/loading/keepLoading';

/** A glTF model with the buffers and decoded images that it refers to. */
export interface ModelFiles {
  url: string;
  /** The .gltf or .glb file. */
  file: ArrayBuffer;
  /** By index. Embedded ones are undefined. */
  buffers: (ArrayBuffer | undefined)[];
  /** By their URI in the file. Embedded and missing ones are left out. */
  images: Map<string, ImageBitmap>;
}

type Resources = { uri?: string }[];

/** The options with which three.js decodes the textures of a glTF file. */
const DECODING: ImageBitmapOptions = { premultiplyAlpha: 'none', colorSpaceConversion: 'none' };
/** "glTF", at the start of a binary file. Its first chunk is the JSON. */
const BINARY_MAGIC = 0x46546c67;

const isExternal = (uri: string | undefined): uri is string => uri !== undefined && !uri.startsWith('data:');

function readJson(file: ArrayBuffer): { buffers?: Resources; images?: Resources } {
  try {
    const view = new DataView(file);
    const isBinary = view.getUint32(0, true) === BINARY_MAGIC;
    const json = isBinary ? new Uint8Array(file, 20, view.getUint32(12, true)) : file;
    return JSON.parse(new TextDecoder().decode(json));
  } catch (cause) {
    throw new FinalFailure('This file is not a glTF model', { cause });
  }
}

/** Resolves to undefined if the image is missing or unreadable, since the model can be shown without it. */
async function fetchImage(url: URL): Promise<ImageBitmap | undefined> {
  const file = await fetchOptionalFile(url);
  return file && createImageBitmap(await file.blob(), DECODING).catch(() => undefined);
}

/** Downloads a glTF model and decodes its images without three.js, so it can run before that has loaded. */
export async function fetchModelFiles(url: string): Promise<ModelFiles> {
  const file = await (await fetchFile(url)).arrayBuffer();
  const gltf = readJson(file);
  const resolve = (uri: string) => new URL(uri, new URL(url, location.href));
  const images = new Map<string, ImageBitmap>();
  const [buffers] = await Promise.all([
    Promise.all(
      (gltf.buffers ?? []).map(async ({ uri }) =>
        isExternal(uri) ? (await fetchFile(resolve(uri))).arrayBuffer() : undefined,
      ),
    ),
    ...(gltf.images ?? []).map(async ({ uri }) => {
      const image = isExternal(uri) && (await fetchImage(resolve(uri)));
      if (image) images.set(uri, image);
    }),
  ]);
  return { url, file, buffers, images };
}
