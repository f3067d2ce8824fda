import { NativeEventEmitter, NativeModules } from 'react-native';
import { makeEmitter } from './emitter';
import { makeOxlView } from './makeOxlView';
import { FORWARDED, WRAPPED } from './operations';
import type { ArEmitter, ArModule, OxlView as View } from './types';

export { OXLARView, OXLSCNView } from './views';

const native: ArModule | undefined = NativeModules.OXLBridge;

/** What an app without the module can still be asked: nothing is drawn, and what needs the camera fails. */
const QUIET = new Set<string>([
  'updateView',
  'updateCachesWithChanges',
  'prepopulateGLTFRecord',
  'clearViewCaches',
  'simulateMemoryWarning',
  'stopAR',
]);

const ABSENCE = 'This build of the app has no AR module.';

async function absent(): Promise<never> {
  throw new Error(ABSENCE);
}

const absentModule = () =>
  ({
    ...Object.fromEntries(
      [...FORWARDED, ...WRAPPED].map((name) => {
        const isSilent =
          QUIET.has(name) || /^(set(?!Loc)|createScene|deleteScene|hideScene|showScene)/.test(name);
        return [name, isSilent ? async () => {} : absent];
      }),
    ),
    startARWithConfiguration: () => getEmitter().emit('DID_FAIL_WITH_ERROR', { message: ABSENCE }),
    rejectNativePromise: absent,
    throwNativeException() {},
  }) as unknown as ArModule;

/** The AR module itself. */
export const OXLBridge = native ?? absentModule();

let emitter: ArEmitter | undefined;

function getEmitter(): ArEmitter {
  emitter ??= native ? (new NativeEventEmitter(native as never) as unknown as ArEmitter) : makeEmitter();
  return emitter;
}

export const OxlView: View = makeOxlView(OXLBridge, getEmitter, native !== undefined);

/** On a phone one is at the place itself. */
export function visitPlace(_meshAddress: string): void {}

/** On a phone only the hand that holds it moves the camera. */
export function letTouchesMoveCamera(_isAllowed: boolean): void {}
