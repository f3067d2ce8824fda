import type { Panner } from '#/runtime';

/** A loaded sound. */
export interface SoundSource {
  loop: boolean;
  onended: (() => void) | null;
  start(): void;
  stop(): void;
}

/** Loads and releases sounds, where the device can. */
export interface SoundLoader {
  load(uri: string): Promise<SoundSource>;
  load3d(uri: string): Promise<{ src: SoundSource; panner: Panner }>;
  unload(source: SoundSource): void;
}

interface Listener {
  setPosition(x: number, y: number, z: number): void;
  /** Forward, then up. */
  setOrientation(x: number, y: number, z: number, xUp: number, yUp: number, zUp: number): void;
}

// The phone's renderer has no audio: no loader and no listener.

export class AudioLoader implements Partial<SoundLoader> {
  readonly load?: SoundLoader['load'];
  readonly load3d?: SoundLoader['load3d'];
  readonly unload?: SoundLoader['unload'];
}

export class AudioContext {
  readonly listener?: Listener;

  async internalLoop(): Promise<void> {}
}

export const AudioContextContainer = {
  getContext: () => new AudioContext(),
};
