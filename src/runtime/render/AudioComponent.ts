import { Component } from '../scene/Component';
import { registerComponent } from '../scene/componentSerializer';

interface AudioState {
  /** Empty for no sound. */
  uri: string;
  /** Start once the sound is loaded. */
  autoPlay: boolean;
  loop: boolean;
}

/** Non-positional audio. */
export class AudioComponent extends Component<AudioState> {
  static readonly className: string = 'AudioComponent';

  // Read by the view that plays the sound. Neither field is persisted or synced.
  shouldPlay: boolean;
  isPlaying = false;

  constructor(state: AudioState = { uri: '', autoPlay: false, loop: false }) {
    super(state);
    this.shouldPlay = state.autoPlay;
  }

  play(): void {
    this.shouldPlay = true;
    this.setDirty();
  }

  pause(): void {
    this.shouldPlay = false;
    this.setDirty();
  }
}

/** Places a sound in space. */
export interface Panner {
  setPosition(x: number, y: number, z: number): void;
  disconnect(): void;
}

/** Audio positioned at its entity. */
export class PositionalAudioComponent extends AudioComponent {
  static override readonly className = 'PositionalAudioComponent';

  /** Set by the view once the sound is loaded. */
  _panner: Panner | null = null;

  getPanner(): Panner | null {
    return this._panner;
  }
}

registerComponent(AudioComponent);
registerComponent(PositionalAudioComponent);
