import { AnimationMixerComponent, type Scene } from '#/runtime';
import { type ExtensionMode, ExtensionModes } from '../contract/ExtensionModes';

function stopAll(mixer: AnimationMixerComponent): void {
  for (const name in mixer.state().actions) mixer.stop(name);
}

function playAll(mixer: AnimationMixerComponent): void {
  for (const name in mixer.state().actions) mixer.play(name);
}

/** While enabled, plays the scene's animations in View mode and stops them in Edit mode. */
export class AnimationPlaybackController {
  private mode: ExtensionMode = ExtensionModes.Play;
  private enabled = false;

  constructor(private readonly scene: Scene) {}

  setEnabled(enabled: boolean): void {
    this.enabled = enabled;
  }

  modeChanged(mode: ExtensionMode): void {
    if (!this.enabled) return;
    this.mode = mode;
    const apply = mode === ExtensionModes.Play ? playAll : stopAll;
    this.scene.forEachWithComponent(AnimationMixerComponent, (_entity, mixer) => apply(mixer));
  }

  /** In Edit mode, stops the animations that were added or started during this frame. */
  uiUpdate(): void {
    if (!this.enabled || this.mode === ExtensionModes.Play) return;
    const delta = this.scene.delta();
    delta.getNewComponentsOfType(AnimationMixerComponent).forEach(stopAll);
    delta.getDirtyComponentsOfType(AnimationMixerComponent).forEach(stopAll);
  }
}
