import {
  createDefaultDragSelectConfig,
  type DragSelectConfig,
} from '#/editor/gestures/DragSelectInputProcessor';
import type { OrbitalTransform } from './OrbitalTransform';

const CONFIG = createDefaultDragSelectConfig();

/** Replaces the orbit camera in AR, where the phone is the camera. */
export class DummyCameraController {
  setEnabled(_enabled: boolean): void {}
  animateToNewOrbit(_orbit: OrbitalTransform): void {}
  onOrbitReached(_listener: () => void): void {}

  isAnimating(): boolean {
    return false;
  }

  rotateConfig(): DragSelectConfig {
    return CONFIG;
  }
}
