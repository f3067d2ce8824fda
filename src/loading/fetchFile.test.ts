import { afterEach, expect, test, vi } from 'vitest';
import { fetchFile } from './fetchFile';

afterEach(() => void vi.useRealTimers());

test.each([
  ['a slow download completes', Number.POSITIVE_INFINITY, 'aaaaa'],
  ['a download that stalls fails', 2, /^Error: No more data/],
])('%s', async (_, lastSent, expected) => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async () => {
    const body = new ReadableStream({
      start(controller) {
        for (let i = 1; i <= Math.min(5, lastSent); i++) {
          setTimeout(() => controller.enqueue(new Uint8Array([97])), i * 900);
        }
        if (lastSent > 5) setTimeout(() => controller.close(), 4600);
      },
    });
    return new Response(body);
  });
  const outcome = fetchFile('/file', 1000).then((response) => response.text(), String);
  await vi.advanceTimersByTimeAsync(5000);
  expect(await outcome).toMatch(expected);
});
