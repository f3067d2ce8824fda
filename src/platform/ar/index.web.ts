import { device } from '#/platform/device';
import { makeOxlView } from './makeOxlView';
import { FORWARDED, WRAPPED } from './operations';
import type { ArModule, OxlView as View } from './types';
import type { ViewOperations } from './web/BrowserAr';
import { emitter, withAr } from './web/load';
import { touches } from './web/touches';

export { OXLARView, OXLMinimapView, OXLSCNView } from './views';

type Operation = (...args: unknown[]) => unknown;

/** The raw AR module. */
export const OXLBridge = {
  ...Object.fromEntries(
    [...FORWARDED, ...WRAPPED].map((name) => [
      name,
      (...args: unknown[]) => withAr((ar) => (ar[name as keyof ViewOperations] as Operation).apply(ar, args)),
    ]),
  ),
  // Browsers have no push token; the service identifies the device by this id.
  requestToken: async () => `web-${await device.id()}`,
  rejectNativePromise: async () => {
    throw new Error('Test rejection from the AR module.');
  },
  throwNativeException() {
    throw new Error('Test exception from the AR module.');
  },
} as unknown as ArModule;

export const OxlView: View = makeOxlView(OXLBridge, () => emitter, true);

/** Keeps the camera off, and shows nothing until `visitPlace` has found a place. To be called after AR has started. */
export function announceVisit(): void {
  void withAr((ar) => ar.visit(''));
}

/** Loads the place at the resolved mesh URL for the simulated camera. Rejects if there is none. */
export async function visitPlace(findMesh: () => Promise<string | undefined>): Promise<void> {
  const url = await findMesh();
  if (!url) throw new Error('This place has no mesh');
  await withAr((ar) => ar.visit(url));
}

/** Disables camera movement while a layer drags an object. */
export function setCameraTouchEnabled(isEnabled: boolean): void {
  touches.moveCamera = isEnabled;
}
