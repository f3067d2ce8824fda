import { Component } from '../scene/Component';
import { registerComponent } from '../scene/componentSerializer';

interface AnimationMixerState {
  /** Whether each animation is playing, keyed by name. */
  actions: Record<string, boolean>;
  /** Scene time of each animation's first frame, keyed by name. */
  startTimes: Record<string, number>;
}

/** Plays the animations of the glTF model on the same entity. */
export class AnimationMixerComponent extends Component<AnimationMixerState> {
  static readonly className = 'AnimationMixerComponent';

  constructor(state: Partial<AnimationMixerState> = {}) {
    super({ actions: {}, startTimes: {}, ...state });
  }

  /** Plays an animation from the start. A negative delay starts it partway through. */
  play(name: string, { delayTime = 0 }: { delayTime?: number } = {}): void {
    const { actions, startTimes } = this.getMutableState();
    actions[name] = true;
    startTimes[name] = this.time() + delayTime;
  }

  /** The name is kept, so code that iterates the actions can replay it. */
  stop(name: string): void {
    if (this._state.actions[name] !== false) this.getMutableState().actions[name] = false;
  }

  /** In seconds. All animations of a scene share its clock. */
  time(): number {
    return this._entity?.tryGetScene()?.time() ?? 0;
  }
}

registerComponent(AnimationMixerComponent);
