import { screen } from '#/platform/screen';
import { reportWarning } from '#/renderer/reportWarning';
import { FORWARDED } from './operations';
import { type ArEmitter, type ArModule, type OxlView, SUBSCRIPTIONS } from './types';

type Forwarded = Pick<OxlView, (typeof FORWARDED)[number]>;
type Subscribing = Pick<OxlView, keyof typeof SUBSCRIPTIONS>;

/** A failed request never calls its callback. */
const noAnswer = (error: unknown) => reportWarning('An AR module request failed', error);

export function makeOxlView(module: ArModule, getEmitter: () => ArEmitter, isAvailable: boolean): OxlView {
  const forwarded = Object.fromEntries(
    FORWARDED.map((name) => [
      name,
      (...values: unknown[]) => (module[name] as (...values: unknown[]) => unknown)(...values),
    ]),
  ) as unknown as Forwarded;
  const subscribing = Object.fromEntries(
    Object.entries(SUBSCRIPTIONS).map(([name, event]) => [
      name,
      (listener: (payload: never) => void) => getEmitter().addListener(event, listener),
    ]),
  ) as unknown as Subscribing;
  return {
    ...forwarded,
    ...subscribing,
    isAvailable,
    TrackingConfiguration: {
      World: 'ARWorldTrackingConfiguration',
      Orientation: 'AROrientationTrackingConfiguration',
      Face: 'ARFaceTrackingConfiguration',
    },
    getEmitter,
    worldcast({ x, y }, flags, callback) {
      const { width, height } = screen.window();
      module.worldcast(((x + 1) / 2) * width, ((1 - y) / 2) * height, flags).then(callback, noAnswer);
    },
    takeSnapshot: async () => `file://${await module.takeSnapshot()}`,
    getFillRateClass(callback) {
      module.getFillRateClass().then(callback, noAnswer);
    },
    getFeaturePointProximityThreshold(callback) {
      module.getFeaturePointProximityThreshold().then(callback, noAnswer);
    },
  };
}
