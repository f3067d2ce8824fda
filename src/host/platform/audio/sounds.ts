import { sounds } from '#/platform/sounds';
import type { SoundLoader } from '#/platform/sounds/types';

/** Loads and releases sounds. On a device without audio it has no operations. */
export class AudioLoader implements Partial<SoundLoader> {
  readonly load = sounds.load;
  readonly load3d = sounds.load3d;
  readonly unload = sounds.unload;
}

/** @public */
export class AudioContext {
  readonly listener = sounds.listener;

  async internalLoop(): Promise<void> {}
}

export const AudioContextContainer = {
  getContext: () => new AudioContext(),
};
