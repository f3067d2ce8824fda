import type { Ray } from '#/runtime';
import type { CropBox } from './CropBox';
import { type CropEventEmitter, CropEvents, type FaceSelection } from './CropEvents';

/** Holds which face of the crop box is selected, or which pair of opposite faces. */
export class FaceModeSelection {
  private selection: FaceSelection | null = null;

  constructor(private readonly events: CropEventEmitter) {}

  faceSelection(): FaceSelection | null {
    return this.selection;
  }

  setFaceSelction(selection: FaceSelection | null): void {
    this.selection = selection;
    this.events.emit(CropEvents.FACE_CHANGED, selection);
  }

  clearFaceSelection(): void {
    this.setFaceSelction(null);
  }

  /** Returns what the ray would select, without selecting it. */
  attemptFaceSelection(ray: Ray, shape: CropBox, isDirectionSelected: boolean): FaceSelection | null {
    const face = shape.faceIntersectsRay(ray);
    return face && { face, shape, isDirectionSelected };
  }
}
