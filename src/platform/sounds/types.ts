/** A loaded sound. */
export interface SoundSource {
  loop: boolean;
  /** Called when playback ends by itself. */
  onended: (() => void) | null;
  /** Plays it from the beginning, over any earlier playback. */
  start(): void;
  stop(): void;
}

/** Positions a sound in space. */
interface SoundPanner {
  setPosition(x: number, y: number, z: number): void;
  disconnect(): void;
}

export interface SoundLoader {
  load(uri: string): Promise<SoundSource>;
  load3d(uri: string): Promise<{ src: SoundSource; panner: SoundPanner }>;
  unload(source: SoundSource): void;
}

interface SoundListener {
  setPosition(x: number, y: number, z: number): void;
  /** Forward, then up. */
  setOrientation(x: number, y: number, z: number, xUp: number, yUp: number, zUp: number): void;
}

/** Sound playback. A device without audio has none of these members. */
export type Sounds = Partial<SoundLoader & { listener: SoundListener }>;
