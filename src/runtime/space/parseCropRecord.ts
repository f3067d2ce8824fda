import { Matrix4 } from 'three';
import { log } from '../logging/log';
import { Transform } from '../scene/Transform';

/** A space's crop. The transform maps the unit cube around the origin onto the box. */
export interface CropRecord {
  /** An "AUTO" crop is only a suggestion: it is not applied until the owner opens the crop editor. */
  shape: 'BOX' | 'AUTO';
  transform: Transform;
}

/** Parses the `crop` or `remixCrop` field of a space. Returns null if it is empty or malformed. */
export function parseCropRecord(json: string | null | undefined): CropRecord | null {
  if (!json) return null;
  try {
    const { shape, transform } = JSON.parse(json) as { shape?: unknown; transform?: unknown };
    if (Array.isArray(transform) && transform.length === 16 && transform.every(Number.isFinite)) {
      return {
        shape: shape === 'AUTO' ? 'AUTO' : 'BOX',
        transform: Transform.fromMatrix(new Matrix4().fromArray(transform)),
      };
    }
  } catch {
    // Logged below, like any other malformed crop.
  }
  // A malformed crop must not prevent the space from opening.
  log.warn('Malformed space crop', json);
  return null;
}
