/*
 * Runs the trailer extension against the fake backend and camera, from recording and previewing to
 * saving and reloading. Most checks compare keyframe counts per clip, where a trailing 0 is the
 * empty clip that follows a loaded trailer. Clips lie along the x axis, so a single number
 * identifies each keyframe.
 */
import { expect, test, vi } from 'vitest';
import { Vector3 } from '#/runtime';
import { flush, withFakes } from '../testing/withFakes';
import { TrailersExtension } from './TrailersExtension';

/** Keyframes along the x axis, looking along -z. */
const clip = (...xs: number[]) => ({
  positions: xs.map((x) => ({ x, y: 0, z: 0 })),
  targets: xs.map((x) => ({ x, y: 0, z: -1 })),
});

/**
 * Mounts the extension but does not focus it, so a test can still change the backend or its gate
 * before `open`. Without an argument the stored path is the text null, not a missing value.
 */
async function arrange(stored?: unknown) {
  const fakes = await withFakes(TrailersExtension, {
    stored: { trailerPath: JSON.stringify(stored ?? null) },
  });
  const { extension, view } = fakes;
  await fakes.mount();
  return {
    ...fakes,
    frameCounts: () => extension.state.clips.map(({ frames }) => frames),
    // Moves the camera along x only, then adds a keyframe from where it stands.
    record(...xs: number[]) {
      for (const x of xs) {
        view.position.x = x;
        extension.addFrame();
      }
    },
  };
}

test('the buttons follow the clips, up to twelve segments', async () => {
  const { extension, open, record, frameCounts } = await arrange();
  const enabled = () => {
    const { addKeyframeDisabled, addClipDisabled, deleteAndClearDisabled } = extension.state;
    return [!addKeyframeDisabled, !addClipDisabled, !deleteAndClearDisabled];
  };
  await open();
  expect(enabled()).toEqual([true, false, false]);
  record(0, 1);
  expect(enabled()).toEqual([true, true, true]);
  extension.addClip();
  // The first delete takes away the empty clip and the second a keyframe, so the counts go from 2,
  // 0 to 2 and then to 1.
  extension.delete();
  extension.delete();
  expect([frameCounts(), enabled()]).toEqual([[1], [true, false, true]]);
  // Twelve more keyframes make 13, hence 12 segments. At 2500 ms each they fill the 30,000 ms of a
  // full trailer.
  record(...Array(12).keys());
  expect(enabled()).toEqual([false, false, true]);
  extension.delete();
  expect(enabled()).toEqual([true, true, true]);
});

test.each([16, 300])(
  'at %i ms a frame, the preview plays each clip once, loops and restores the camera',
  async (ms) => {
    // The first clip repeats a position, so its first segment has no length. The check for finite
    // numbers below covers the curve through it.
    const { extension, open, frames, view, api } = await arrange([clip(0, 0, 4), clip(10, 20)]);
    await open();
    view.position.set(7, 8, 9);
    extension.togglePlayPause();
    const played: { clip: number; x: number }[] = [];
    while (!extension.state.loopToStart) {
      // Sampled before each frame, so the first entry is the pose at the very start of the
      // preview.
      played.push({ clip: extension.state.activeClip, x: view.position.x });
      frames(1, ms / 1000);
    }
    const second = played.filter(({ clip }) => clip === 1).map(({ x }) => x);
    // Two segments last 5000 ms and one lasts 2500 ms, so at 300 ms a frame the clips take 17 and
    // 9 samples.
    expect([played.length - second.length, second.length]).toEqual([
      Math.ceil(5000 / ms),
      Math.ceil(2500 / ms),
    ]);
    // Each clip starts exactly at its first keyframe: the 17 frames of the first clip run 100 ms
    // over, yet the second begins at 10, followed by 11.2.
    expect(second).toEqual(second.map((_, i) => expect.closeTo(10 + (10 * i * ms) / 2500)));
    expect(played.every(({ x }) => Number.isFinite(x))).toBe(true);
    expect(view.getWorldDirection(new Vector3()).z).toBeCloseTo(-1);
    expect(api.viewUtils.isControlsEnabled()).toBe(false);

    extension.togglePlayPause();
    expect([view.position.toArray(), api.viewUtils.isControlsEnabled()]).toEqual([[7, 8, 9], true]);
    // Index 2 is the empty clip after the two loaded ones.
    expect(extension.state).toMatchObject({ activeClip: 2, loopToStart: false });
  },
);

test('closing saves what was recorded, and nothing that was only watched, cleared or already saved', async () => {
  const { extension, open, record, emit, backend, setFocus, republish } = await arrange([clip(7, 8)]);
  const close = () => {
    emit('APP_EVENT_ENABLE_UI', false);
    emit('APP_EVENT_SAVE_CHECKPOINT');
    return flush();
  };
  await open();
  extension.togglePlayPause();
  setFocus(false);
  await close();
  setFocus(true);
  extension.clearFrames();
  await close();
  // Neither watching the preview nor clearing the keyframes has sent anything.
  expect(backend.mutations).toEqual([]);

  record(1, 2);
  expect(republish).toHaveBeenCalledOnce();
  backend.gate = () => Promise.reject(new Error('offline'));
  await close();
  backend.gate = async () => {};
  await close();
  await close();
  // The failed attempt and its retry make two. The third close finds nothing left to save.
  expect(backend.mutations).toHaveLength(2);
  expect(backend.space.trailerPath).toBe(JSON.stringify([clip(1, 2)]));
});

test('a trailer is shown without its malformed clips, and not edited until it has been read', async () => {
  // In order: no clip at all, a single keyframe, targets that do not match the positions, and
  // positions without coordinates.
  const malformed = [null, clip(1), { ...clip(1, 2), targets: [] }, { ...clip(1, 2), positions: [{}, {}] }];
  const { extension, open, frameCounts, backend } = await arrange([...malformed, clip(1, 2, 3)]);
  backend.gate = () => Promise.reject(new Error('offline'));
  await open();
  expect([extension.state.isLoaded, frameCounts()]).toEqual([false, [0]]);
  backend.gate = async () => {};
  // Nothing here asks for another read, so the extension must retry by itself once the backend
  // answers.
  await vi.waitUntil(() => extension.state.isLoaded, { timeout: 5000 });
  expect(frameCounts()).toEqual([3, 0]);
});

test('the tool opens with what others have saved since, unless it has unsaved keyframes', async () => {
  const { open, setFocus, record, frameCounts, backend, emit } = await arrange([clip(1, 2)]);
  // Changes the record while the tool is unfocused, as another user's save would.
  const openAfter = async (trailerPath: string) => {
    setFocus(false);
    backend.space.trailerPath = trailerPath;
    await open();
    return frameCounts();
  };
  await open();
  expect(await openAfter(JSON.stringify([clip(1, 2, 3)]))).toEqual([3, 0]);
  record(5, 6);
  expect(await openAfter(JSON.stringify([clip(1, 2, 3, 4)]))).toEqual([3, 2]);
  emit('APP_EVENT_SAVE_CHECKPOINT');
  await flush();
  // The save writes the tool's own clips, replacing the clip of four keyframes stored in the
  // meantime.
  expect(JSON.parse(backend.space.trailerPath ?? '')).toEqual([clip(1, 2, 3), clip(5, 6)]);
  // Text that cannot be parsed leaves the clips as they were.
  expect(await openAfter('[{')).toEqual([3, 2]);
});
