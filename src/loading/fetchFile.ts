import { isFinalFailure } from './keepLoading';

/** A download without any data for this long is given up: after a change of networks, it might never end. */
const STALL_TIMEOUT_MS = 20_000;

/** Downloads a file, and resolves once it is complete. For an error response, the error has its `status`. */
export function fetchFile(url: string | URL, stallTimeoutMs = STALL_TIMEOUT_MS): Promise<Response> {
  const controller = new AbortController();
  return new Promise((resolve, reject) => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const restartTimer = () => {
      clearTimeout(timer);
      timer = setTimeout(() => {
        const error = new Error(`No more data from ${url}`);
        // On a phone, aborting does not always end the download.
        reject(error);
        controller.abort(error);
      }, stallTimeoutMs);
    };
    restartTimer();
    download(url, controller.signal, restartTimer)
      .then(resolve, reject)
      .finally(() => clearTimeout(timer));
  });
}

async function download(url: string | URL, signal: AbortSignal, onData: () => void): Promise<Response> {
  const response = await fetch(url, { signal });
  const { ok, status } = response;
  if (!ok) throw Object.assign(new Error(`Status ${status} for ${url}`), { status });
  await receive(response, onData);
  return response;
}

/** Waits until all data of a response has arrived, and calls `onData` for each part. The response stays readable. */
export async function receive(response: Response, onData: () => void): Promise<void> {
  // Reads a copy, because a phone cannot create a response from bytes.
  const reader = response.clone().body?.getReader();
  while (reader && !(await reader.read()).done) onData();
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
