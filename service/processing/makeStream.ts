import { mkdir, rm } from 'node:fs/promises';
import { join } from 'node:path';

/**
 * Packs a video anew for streaming, without changing its pictures: "<id>.m3u8" and, in the folder "<id>", a file
 * that is both all of its segments and the download.
 */
export async function makeStream(video: string, folder: string, id: string): Promise<void> {
  // Only captures need this library, so the start does not wait for it.
  const media = await import('mediabunny');
  await mkdir(join(folder, id), { recursive: true });
  const input = new media.Input({ source: new media.FilePathSource(video), formats: media.ALL_FORMATS });
  try {
    const output = new media.Output({
      format: new media.HlsOutputFormat({
        segmentFormat: new media.CmafOutputFormat(),
        singleFilePerPlaylist: true,
        getPlaylistPath: () => `${id}/video.m3u8`,
        getSegmentPath: () => 'high.mp4',
      }),
      target: new media.PathedTarget(
        `${id}.m3u8`,
        ({ path }) => new media.FilePathTarget(join(folder, path)),
      ),
    });
    const conversion = await media.Conversion.init({ input, output });
    if (!conversion.utilizedTracks.some(({ type }) => type === 'video')) {
      throw new Error('There is no video.');
    }
    await conversion.execute();
  } catch (error) {
    await rm(join(folder, id), { recursive: true, force: true });
    throw error;
  } finally {
    input.dispose();
  }
}
