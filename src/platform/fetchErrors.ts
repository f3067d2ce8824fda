const { fetch } = globalThis;

/**
 * Lets a phone's requests fail as in a browser: cancelled ones with an `AbortError`, the others with a `TypeError`.
 * Expo's `fetch` rejects with an `Error` for both. Without the difference, a cancelled change would be sent again.
 */
globalThis.fetch = async (input, init) => {
  try {
    return await fetch(input, init);
  } catch (cause) {
    if (init?.signal?.aborted) throw new DOMException('The request was cancelled', 'AbortError');
    throw new TypeError('Failed to fetch', { cause });
  }
};
