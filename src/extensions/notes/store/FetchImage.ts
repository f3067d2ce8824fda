import { Platform } from 'react-native';

async function request(url: string, init?: RequestInit): Promise<Response> {
  const response = await fetch(url, init);
  // Without the URL: an upload URL carries a permission.
  if (!response.ok) throw new Error(`The image transfer failed with status ${response.status}`);
  return response;
}

/** Transfers note images. Both operations reject on a status outside 200-299. */
export const FetchImage = {
  getImageData: async (url: string): Promise<string> => (await request(url)).text(),

  sendImageData(
    url: string,
    { method, body }: { method: string; body: Uint8Array<ArrayBuffer> },
  ): Promise<Response> {
    // Android refuses to send a body without a content type.
    const headers = Platform.OS === 'android' ? { 'Content-Type': 'multipart/form-data' } : undefined;
    return request(url, { method, body, headers });
  },
};
