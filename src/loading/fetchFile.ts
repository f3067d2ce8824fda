import { isFinalFailure } from './keepLoading';

/** A download without any data for this long is given up: after a change of networks, it might never end. */
const STALL_TIMEOUT_MS = 20_000;

/** Downloads a file, and resolves once it is complete. For an error response, the error has its `status`. */
export async function fetchFile(url: string | URL, stallTimeoutMs = STALL_TIMEOUT_MS): Promise<Response> {
  const controller = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const restartTimer = () => {
    clearTimeout(timer);
    timer = setTimeout(() => controller.abort(new Error(`No more data from ${url}`)), stallTimeoutMs);
  };
  restartTimer();
  try {
    const response = await fetch(url, { signal: controller.signal });
    const { status, headers, body } = response;
    if (!response.ok) throw Object.assign(new Error(`Status ${status} for ${url}`), { status });
    // On a phone there is no stream, and the file is complete by now.
    if (!body) return response;
    const reader = body.getReader();
    const chunks: Uint8Array<ArrayBuffer>[] = [];
    for (let chunk = await reader.read(); !chunk.done; chunk = await reader.read()) {
      restartTimer();
      chunks.push(chunk.value);
    }
    return new Response(new Blob(chunks), { headers });
  } finally {
    clearTimeout(timer);
  }
}

/** Like `fetchFile`, but resolves to undefined if there is no such file. */
export async function fetchOptionalFile(url: string | URL): Promise<Response | undefined> {
  try {
    return await fetchFile(url);
  } catch (error) {
    if (isFinalFailure(error)) return undefined;
    throw error;
  }
}
