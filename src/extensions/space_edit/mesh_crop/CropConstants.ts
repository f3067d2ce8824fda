import { assetUrl } from '#/core/config/assetUrl';

/** Lengths are in metres and angles in radians. */
export const CropConstants = {
  CAMERA_ZOOM_FACTOR_MIN: 0.8,
  CAMERA_ZOOM_FACTOR_MAX: 5,
  CAMERA_ZOOM_FACTOR_DEFAULT: 1.5,
  CAMERA_ORBIT_MAX_PHI: 0.4 * Math.PI,
  CAMERA_ORBIT_MIN_PHI: -0.4 * Math.PI,
  CAMERA_ORBIT_THETA_DEFAULT: Math.PI / 4,
  CAMERA_ORBIT_PHI_DEFAULT: Math.PI / 4,

  BOX_INVALID_DIRECTION: 0,
  BOX_INVALID_SIDE: -1,
  SHAPE_MIN_SCALE: 0.2,
  SHAPE_MAX_SCALE: 1000,
  SHAPE_SCALE_WHEN_BOUNDING_BOX_FAILS_TO_CALCULATE: 50,

  CROP_VISUAL_FACE_MAP_URL: assetUrl('mesh-crop/box/meshCropFace-256.png'),
  CROP_VISUAL_FACE_OPACITY: 0.5,
  CROP_VISUAL_EDGE_GLTF_URL: assetUrl('mesh-crop/box/edge1/ShapeL.gltf'),
  CROP_VISUAL_EDGE_COLOR_SELECTED: 0xffffff,
  CROP_VISUAL_EDGE_COLOR_DESELECTED: 0xffffff,
  CROP_VISUAL_EDGE_OPACITY: 0.3,
  /** An edge's thickness, as a fraction of the box's smallest extent. */
  CROP_VISUAL_EDGE_SCALE_SELECTED: 0.01,
  CROP_VISUAL_EDGE_SCALE_DESELECTED: 0.01,
  CROP_VISUAL_CORNER_GLTF_URL: assetUrl('mesh-crop/box/corner2/corner2.gltf'),
  CROP_VISUAL_CORNER_COLOR_SELECTED: 0xe72d73,
  CROP_VISUAL_CORNER_COLOR_DESELECTED: 0xffffff,
  /** A corner's size, as a fraction of the smallest extent. It grows with the box's aspect ratio. */
  CROP_VISUAL_CORNER_COVERAGE_MIN: 0.1,
  CROP_VISUAL_CORNER_COVERAGE_MAX: 0.4,
  CROP_VISUAL_CORNER_COVERAGE_MAX_ASPECT_RATIO: 5,
  CROP_VISUAL_EDGE_Z_FIGHT_FIX_AMOUNT: 0.999,
  CROP_VISUAL_FACE_Z_FIGHT_FIX_AMOUNT: 0.998,

  UNDO_ICON_SRC: assetUrl('mesh-crop/icons/undo.png'),
  SAVE_POLL_FREQUENCY_S: 1.5,

  ANALYTICS_UNDO: 'meshcrop_undo',
  ANALYTICS_RESET: 'meshcrop_reset',
  ANALYTICS_SAVE: 'meshcrop_save',
  ANALYTICS_FIRST_SAVE: 'meshcrop_first_save',
} as const;
