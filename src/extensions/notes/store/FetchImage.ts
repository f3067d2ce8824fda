import { Platform } from 'react-native';
import { fetchFile } from '#/loading/fetchFile';
import { withTimeout } from '#/platform/withTimeout';

/** Later saves of the note wait for the upload. Its images are small. */
const UPLOAD_TIMEOUT_MS = 60_000;

// Errors are without the URL, which carries a permission.
const failure = (status: unknown) => new Error(`The image transfer failed with status ${status}`);

/** Transfers note images. Both operations reject on a status outside 200-299. */
export const FetchImage = {
  async getImageData(url: string): Promise<string> {
    const response = await fetchFile(url).catch(({ status = 'unknown' }) => {
      throw failure(status);
    });
    return response.text();
  },

  async sendImageData(
    url: string,
    { method, body }: { method: string; body: Uint8Array<ArrayBuffer> },
  ): Promise<Response> {
    // Android refuses to send a body without a content type.
    const headers = Platform.OS === 'android' ? { 'Content-Type': 'multipart/form-data' } : undefined;
    const response = await withTimeout(fetch(url, { method, body, headers }), UPLOAD_TIMEOUT_MS);
    if (!response.ok) throw failure(response.status);
    return response;
  },
};
