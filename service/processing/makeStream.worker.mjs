import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { workerData } from 'node:worker_threads';
import * as media from 'mediabunny';

/** Never a playlist: that names other files, which would be read and published. */
const FORMATS = [media.MP4, media.QTFF, media.MATROSKA, media.WEBM];

const { video, folder, id } = workerData;

async function convert(targetOf) {
  const input = new media.Input({ source: new media.FilePathSource(video), formats: FORMATS });
  const output = new media.Output({
    format: new media.HlsOutputFormat({
      segmentFormat: new media.CmafOutputFormat(),
      singleFilePerPlaylist: true,
      getPlaylistPath: () => `${id}/video.m3u8`,
      getSegmentPath: () => 'high.mp4',
    }),
    target: new media.PathedTarget(`${id}.m3u8`, ({ path }) => targetOf(path)),
  });
  try {
    // Trailers play muted, and with an audio track the library sometimes closes the playlist twice, which fails.
    const conversion = await media.Conversion.init({ input, output, audio: { discard: true } });
    const track = conversion.utilizedTracks.find(({ type }) => type === 'video');
    // A video that was cut off can have a track without frames.
    if (!track || !(await new media.EncodedPacketSink(track).getFirstKeyPacket()))
      throw new Error('There is no video.');
    await conversion.execute();
  } finally {
    input.dispose();
  }
}

try {
  await mkdir(join(folder, id), { recursive: true });
  await convert((path) => new media.FilePathTarget(join(folder, path)));
} catch (error) {
  // After a failed write, the library can report any error. The video is at fault only if it fails without writing.
  const fault = await convert(() => new media.NullTarget()).catch((reason) => reason);
  throw fault && !fault.syscall ? Object.assign(fault, { code: 'UNREADABLE' }) : error;
}
