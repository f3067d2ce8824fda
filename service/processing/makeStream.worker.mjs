import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { workerData } from 'node:worker_threads';
import * as media from 'mediabunny';

/** Never a playlist: that names other files, which would be read and published. */
const FORMATS = [media.MP4, media.QTFF, media.MATROSKA, media.WEBM];

const { video, folder, id } = workerData;
await mkdir(join(folder, id), { recursive: true });
const input = new media.Input({ source: new media.FilePathSource(video), formats: FORMATS });
const output = new media.Output({
  format: new media.HlsOutputFormat({
    segmentFormat: new media.CmafOutputFormat(),
    singleFilePerPlaylist: true,
    getPlaylistPath: () => `${id}/video.m3u8`,
    getSegmentPath: () => 'high.mp4',
  }),
  target: new media.PathedTarget(`${id}.m3u8`, ({ path }) => new media.FilePathTarget(join(folder, path))),
});
const conversion = await media.Conversion.init({ input, output });
if (!conversion.utilizedTracks.some(({ type }) => type === 'video')) throw new Error('There is no video.');
await conversion.execute();
input.dispose();
