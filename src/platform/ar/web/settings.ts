import { serviceUrl } from '#/platform/serviceOrigin/serviceUrl';
import { store } from '#/platform/store';

export interface ArSettings {
  /** Folder URL of the place to simulate when there is no camera. */
  place: string;
  /** False: ignore the device camera and simulate the place. */
  camera: boolean;
}

/** Build settings with per-device overrides: "ar.place" (a name) and "ar.camera" ("off"). */
export async function readSettings(): Promise<ArSettings> {
  const [place, camera] = await Promise.all([store.get('ar.place'), store.get('ar.camera')]);
  const name = place || process.env.EXPO_PUBLIC_AR_PLACE || 'courtyard';
  return {
    place: `${serviceUrl}/places/${encodeURIComponent(name)}`,
    camera: (camera || process.env.EXPO_PUBLIC_AR_CAMERA) !== 'off',
  };
}
