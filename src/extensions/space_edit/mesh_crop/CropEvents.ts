import type { Emitter } from '#/platform/events/Emitter';
import type { Transform } from '#/runtime';
import type { BoxFace, CropBox } from './CropBox';

export interface FaceSelection {
  face: BoxFace;
  shape: CropBox;
  /** Both faces of the axis are selected. */
  isDirectionSelected: boolean;
}

/** The box being changed. When the whole box is selected, the face has the invalid indices. */
export type CropMutation = Omit<FaceSelection, 'isDirectionSelected'> & Partial<FaceSelection>;

export interface UndoEntry {
  transform: Transform;
}

/** The arguments belong to the sender: listeners copy what they keep. */
interface CropEventMap {
  FACE_CHANGED: [FaceSelection | null];
  OBJECT_CHANGED: [CropBox | null];
  /** Every step of a gesture that changes the box. */
  CROP_MUTATION_UPDATED: [CropMutation];
  CROP_MUTATION_COMPLETED: [CropMutation];
  /** The box was replaced by a load, a reset or an undo. */
  CROP_MUTATION_SET: [Transform];
  /** The visuals and the camera should follow this box. */
  CROP_VISUAL_UPDATE: [Transform];
  /** A factor for the camera's distance. */
  CAMERA_ZOOM: [number];
  /** Increments of the azimuth and the elevation, in radians. */
  CAMERA_ORBIT: [{ theta: number; phi: number }];
  /** After every push and every undo. */
  CROP_UNDO_PUSHED: [readonly UndoEntry[]];
  CAMERA_ROTATE_COMPLETE: [];
}

export type CropEventEmitter = Emitter<CropEventMap>;

/** The events by which the classes of one crop extension talk to each other. */
export const CropEvents: { readonly [Name in keyof CropEventMap]: Name } = {
  FACE_CHANGED: 'FACE_CHANGED',
  OBJECT_CHANGED: 'OBJECT_CHANGED',
  CROP_MUTATION_UPDATED: 'CROP_MUTATION_UPDATED',
  CROP_MUTATION_COMPLETED: 'CROP_MUTATION_COMPLETED',
  CROP_MUTATION_SET: 'CROP_MUTATION_SET',
  CROP_VISUAL_UPDATE: 'CROP_VISUAL_UPDATE',
  CAMERA_ZOOM: 'CAMERA_ZOOM',
  CAMERA_ORBIT: 'CAMERA_ORBIT',
  CROP_UNDO_PUSHED: 'CROP_UNDO_PUSHED',
  CAMERA_ROTATE_COMPLETE: 'CAMERA_ROTATE_COMPLETE',
};
