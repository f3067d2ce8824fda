import type { analytics as firebase } from '#/platform/vendors/analytics';
import { crash } from '#/platform/vendors/crash';
import type { Pinpoint } from '#/platform/vendors/pinpoint/types';
import type { Segment } from '#/platform/vendors/segment/types';
import { getLogger } from '#/runtime/logging/getLogger';
import { inspect } from '#/runtime/logging/inspect';
import { isRecord } from '../isRecord';
import type { Analytics } from '../types/Analytics';
import type { DeviceInfo } from '../types/DeviceInfo';
import { formatDeviceParams } from './formatDeviceParams';
import { splitFirebaseParameters } from './splitFirebaseParameters';

type Parameters = Record<string, unknown>;
type Metrics = Record<string, number>;

const logger = getLogger();

/** Forwards every analytics event to all services. */
export class VeskAnalytics implements Analytics {
  private segment: Segment | undefined;
  private deviceInfo: DeviceInfo | undefined;
  private deviceParams: Parameters | undefined;

  constructor(
    private readonly pinpoint: Pinpoint,
    private readonly firebaseAnalytics: typeof firebase,
    deviceInfo?: DeviceInfo,
  ) {
    this.setDeviceInfo(deviceInfo);
  }

  setDeviceInfo(deviceInfo: DeviceInfo | undefined): void {
    if (deviceInfo === this.deviceInfo) return;
    this.deviceInfo = deviceInfo;
    this.deviceParams = deviceInfo && formatDeviceParams(deviceInfo, '');
  }

  setSegmentAPI(segment: Segment | undefined): void {
    this.segment = segment;
  }

  // The services' calls are not awaited: a later failure is an unhandled rejection.

  logEvent(name: string, parameters?: unknown, metrics?: Metrics): void {
    this.logPinpointEvent(name, parameters, metrics);
    try {
      if (parameters) this.logParameters(name, isRecord(parameters) ? parameters : { parameters });
      else this.firebaseAnalytics.logEvent(name);
    } catch (error) {
      const json = parameters ? inspect(parameters) : '';
      report(`logEvent Error logging event#${name}\nwith parameters${json} error:${inspect(error)}`);
    }
  }

  /** Logs an event to Pinpoint only. */
  logPinpointEvent(name: string, parameters?: unknown, metrics?: Metrics): void {
    const attributes: Record<string, string> = {};
    try {
      const eventParams = isRecord(parameters) ? parameters : {};
      for (const [key, value] of Object.entries({ ...eventParams, ...this.deviceParamsFor(name) })) {
        attributes[key] = inspect(value);
      }
      this.pinpoint.record({ name, attributes, metrics });
    } catch (error) {
      report(`Pinpoint record ${name} ${inspect(attributes)} ${inspect(error)}`);
    }
  }

  setCurrentScreen(name: string, screenClass?: string): void {
    this.segment?.screen(name, { screenClassOverride: screenClass });
    this.firebaseAnalytics.setCurrentScreen(name, screenClass);
  }

  setUserId(id: string): void {
    try {
      this.firebaseAnalytics.setUserId(id);
      crash.setUserId(id);
      this.segment?.identify(id);
    } catch (error) {
      logger.error(`Error propogating user id to FirebaseCrashlytics ${inspect(error)}`);
    }
  }

  setUserProperty(name: string, value: string): void {
    this.firebaseAnalytics.setUserProperty(name, value);
  }

  private logParameters(name: string, parameters: Parameters): void {
    this.segment?.track(name, { ...this.deviceParamsFor(name), ...parameters });

    const merged = { ...parameters, ...this.deviceParamsFor(name) };
    const { params, skippedParams } = splitFirebaseParameters(merged);
    this.firebaseAnalytics.logEvent(name, params);
    if (Object.keys(skippedParams).length === 0) return;
    logger.warn(`[A]VeskAnalytics Log event dropped params ${name} ${inspect(skippedParams)}`);
    this.firebaseAnalytics.logEvent('event_dropped_params', { ...skippedParams, eventName: name });
  }

  private deviceParamsFor(eventName: string): Parameters {
    return this.deviceParams ?? formatDeviceParams(undefined, eventName);
  }
}

function report(message: string): void {
  logger.info(`[A]VeskAnalytics ${message}`);
}
