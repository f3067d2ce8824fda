import { NativeEventEmitter, NativeModules } from 'react-native';
import { makeEmitter } from './emitter';
import { makeOxlView } from './makeOxlView';
import type { ArEmitter, ArModule, OxlView as View } from './types';
import { unavailableModule } from './unavailableModule';

/** @public */
export { OXLARView, OXLMinimapView, OXLSCNView } from './views';

// A missing module is null.
const native: ArModule | undefined = NativeModules.OXLBridge ?? undefined;

/** The raw AR module. */
export const OXLBridge =
  native ??
  unavailableModule('This build of the app has no AR module.', (...event) => getEmitter().emit(...event));

let emitter: ArEmitter | undefined;

function getEmitter(): ArEmitter {
  emitter ??= native ? (new NativeEventEmitter(native as never) as unknown as ArEmitter) : makeEmitter();
  return emitter;
}

export const OxlView: View = makeOxlView(OXLBridge, getEmitter, native !== undefined);

/** No-op on native: the camera shows where the user is. */
export function announceVisit(): void {}

/** No-op on native: the user is physically at the location. */
export async function visitPlace(_findMesh: () => Promise<string | undefined>): Promise<void> {}

/** No-op on native: the camera moves with the device. */
export function setCameraTouchEnabled(_isEnabled: boolean): void {}
