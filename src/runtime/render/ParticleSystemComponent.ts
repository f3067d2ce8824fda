/*
 * Keeps the settings of a particle effect as plain state; the methods simulate nothing themselves
 * and only switch flags through `setState`.
 */
import { Component } from '../scene/Component';
import { registerComponent } from '../scene/componentSerializer';

interface ParticleSystemState {
  isPlaying: boolean;
  haptics: boolean;
  main: { maxParticles: number; startSize: number };
  renderer: { renderMode: string };
  /** Other sections are passed to the renderer unchanged. */
  [section: string]: unknown;
}

export class ParticleSystemComponent extends Component<ParticleSystemState> {
  static readonly className = 'ParticleSystemComponent';

  /**
   * The default object is built anew on each call, so components created without arguments do not
   * share the nested `main` and `renderer` objects.
   */
  constructor(
    state: ParticleSystemState = {
      isPlaying: false,
      haptics: false,
      main: { maxParticles: 100, startSize: 0.01 },
      renderer: { renderMode: 'Billboard' },
    },
  ) {
    super(state);
  }

  enableHaptics(): void {
    this.setState({ haptics: true });
  }

  play(): void {
    this.setState({ isPlaying: true });
  }

  stop(): void {
    this.setState({ isPlaying: false });
  }
}

registerComponent(ParticleSystemComponent);
