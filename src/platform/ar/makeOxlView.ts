import { screen } from '#/platform/screen';
import { reportWarning } from '#/renderer/reportWarning';
import { FORWARDED } from './operations';
import { type ArEmitter, type ArModule, type OxlView, SUBSCRIPTIONS } from './types';

type Forwarded = Pick<OxlView, (typeof FORWARDED)[number]>;
type Subscriptions = Pick<OxlView, keyof typeof SUBSCRIPTIONS>;

/** A failed request never calls its callback. */
const reportFailure = (error: unknown) => reportWarning('An AR module request failed', error);

export function makeOxlView(module: ArModule, getEmitter: () => ArEmitter, isAvailable: boolean): OxlView {
  const forwarded = Object.fromEntries(
    FORWARDED.map((name) => [
      name,
      (...args: unknown[]) => (module[name] as (...args: unknown[]) => unknown)(...args),
    ]),
  ) as unknown as Forwarded;
  const subscriptions = Object.fromEntries(
    Object.entries(SUBSCRIPTIONS).map(([name, event]) => [
      name,
      (listener: (payload: never) => void) => getEmitter().addListener(event, listener),
    ]),
  ) as unknown as Subscriptions;
  return {
    ...forwarded,
    ...subscriptions,
    isAvailable,
    TrackingConfiguration: {
      World: 'ARWorldTrackingConfiguration',
      Orientation: 'AROrientationTrackingConfiguration',
      Face: 'ARFaceTrackingConfiguration',
    },
    getEmitter,
    worldcast({ x, y }, flags, callback) {
      const { width, height } = screen.window();
      module.worldcast(((x + 1) / 2) * width, ((1 - y) / 2) * height, flags).then(callback, reportFailure);
    },
    takeSnapshot: async () => `file://${await module.takeSnapshot()}`,
    getFillRateClass(callback) {
      module.getFillRateClass().then(callback, reportFailure);
    },
    getFeaturePointProximityThreshold(callback) {
      module.getFeaturePointProximityThreshold().then(callback, reportFailure);
    },
  };
}
