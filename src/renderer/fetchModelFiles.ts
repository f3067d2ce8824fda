/** A glTF file with the buffers and decoded images that it refers to. Embedded ones are undefined. */
export interface ModelFiles {
  url: string;
  json: string;
  buffers: (ArrayBuffer | undefined)[];
  /** By their URI in the file. */
  images: Map<string, ImageBitmap>;
}

type Resources = { uri?: string }[];

/** The options with which three.js decodes the textures of a glTF file. */
const DECODING: ImageBitmapOptions = { premultiplyAlpha: 'none', colorSpaceConversion: 'none' };

async function get(url: string | URL): Promise<Response> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`Status ${response.status} for a file of a model`);
  return response;
}

/** Downloads a glTF model and decodes its images without three.js, so it can run before that has loaded. */
export async function fetchModelFiles(url: string): Promise<ModelFiles> {
  const json = await (await get(url)).text();
  const gltf: { buffers?: Resources; images?: Resources } = JSON.parse(json);
  const images = new Map<string, ImageBitmap>();
  const [buffers] = await Promise.all([
    Promise.all(
      (gltf.buffers ?? []).map(async ({ uri }) =>
        uri ? (await get(new URL(uri, url))).arrayBuffer() : undefined,
      ),
    ),
    ...(gltf.images ?? []).map(async ({ uri }) => {
      if (uri)
        images.set(uri, await createImageBitmap(await (await get(new URL(uri, url))).blob(), DECODING));
    }),
  ]);
  return { url, json, buffers, images };
}
