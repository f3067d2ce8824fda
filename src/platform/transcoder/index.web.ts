import { files } from '../files';
import { uuid } from '../uuid';
import type { Transcoder } from './types';

/** WebM files name their codecs near the start. */
const HEAD_LENGTH = 64 * 1024;
/** In bytes. A damaged recording is converted to a video without frames, which is smaller. */
const MIN_VIDEO_SIZE = 1000;

async function convert(
  video: Blob,
  to: string,
  onProgress: (fraction: number) => void,
  signal: AbortSignal,
): Promise<void> {
  const media = await import('../videoLibrary');
  const input = new media.Input({ source: new media.BlobSource(video), formats: [media.WEBM] });
  try {
    const codec = await media.getFirstEncodableVideoCodec(['avc', 'vp9']);
    const output = new media.Output({
      format: new media.Mp4OutputFormat({ fastStart: 'fragmented' }),
      target: new media.AppendOnlyStreamTarget(
        new WritableStream({ write: (chunk) => files.append(to, chunk) }),
      ),
    });
    const conversion = await media.Conversion.init({ input, output, video: { codec: codec ?? undefined } });
    if (!codec || !conversion.isValid)
      throw new Error('This browser cannot convert the video. Try again with its latest version.');
    conversion.onProgress = onProgress;
    signal.addEventListener('abort', () => conversion.cancel().catch(() => {}));
    signal.throwIfAborted();
    await conversion.execute();
  } finally {
    input.dispose();
  }
}

/** Firefox used to record VP8. */
export const transcoder: Transcoder = {
  async makePlayable(path, onProgress, signal) {
    const head = await files.read(path, HEAD_LENGTH);
    if (!(await head.text()).includes('V_VP8')) return;
    // The recording is replaced only by a complete conversion.
    const partial = `${path}.${uuid.random()}.part`;
    try {
      await convert(await files.read(path), partial, onProgress, signal);
      signal.throwIfAborted();
      if ((await files.size(partial)) < MIN_VIDEO_SIZE) throw new Error('The video is damaged.');
      await files.move(partial, path);
    } catch (error) {
      await files.remove(partial).catch(() => {});
      throw error;
    }
  },
};
