import { mkdir, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { workerData } from 'node:worker_threads';
import * as media from 'mediabunny';

/** Never a playlist: that names other files, which would be read and published. */
const FORMATS = [media.MP4, media.QTFF, media.MATROSKA, media.WEBM];

/** In seconds, for a file that has no duration for it. */
const LAST_FRAME_DURATION = 1 / 30;

const { video, folder, id } = workerData;

/** Copies the frames from the first key frame on. Trailers play muted, so the sound is dropped. */
async function copyFrames(track, firstFrame, source) {
  const info = { decoderConfig: await track.getDecoderConfig() };
  // A small file can name the same bytes for any number of frames, which would fill the memory or the disk.
  let remaining = (await stat(video)).size;
  let latest = 0;
  let previous;
  const packets = new media.EncodedPacketSink(track).packets(firstFrame, undefined, {
    verifyKeyPackets: true,
  });
  for await (const packet of packets) {
    remaining -= packet.byteLength;
    if (remaining < 0) throw new Error('The frames have more bytes than the file.');
    const timestamp = packet.timestamp - firstFrame.timestamp;
    // The library refuses a key frame that is shown before an earlier frame.
    const type = timestamp < latest ? 'delta' : packet.type;
    if (previous) {
      // A segment ends before a key frame. Some players skip the time in which no frame is shown.
      const duration = type === 'key' ? timestamp - latest : previous.duration;
      await source.add(previous.clone({ duration }), info);
    }
    latest = Math.max(latest, timestamp);
    previous = packet.clone({ timestamp, type });
  }
  await source.add(previous.clone({ duration: previous.duration || LAST_FRAME_DURATION }), info);
  source.close();
}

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
    const track = await input.getPrimaryVideoTrack();
    // A video that was cut off can have a track without frames.
    const firstFrame =
      track && (await new media.EncodedPacketSink(track).getFirstKeyPacket({ verifyKeyPackets: true }));
    if (!firstFrame) throw new Error('There is no video.');
    const source = new media.EncodedVideoPacketSource(await track.getCodec());
    output.addVideoTrack(source, { rotation: await track.getRotation() });
    await output.start();
    await copyFrames(track, firstFrame, source);
    await output.finalize();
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
