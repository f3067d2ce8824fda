import { beforeEach, expect, test, vi } from 'vitest';
import { replace } from '#/platform/testing/replace';
import { crash } from '#/platform/vendors/crash';
import type { Segment } from '#/platform/vendors/segment/types';
import { deviceInfoContextInitialValue } from '../device/DeviceInfoContext';
import { splitFirebaseParameters } from './splitFirebaseParameters';
import { VeskAnalytics } from './VeskAnalytics';

const pinpoint = { configure: vi.fn(), record: vi.fn(), updateEndpoint: vi.fn(), configurePush: vi.fn() };
const firebase = {
  logEvent: vi.fn(),
  setCurrentScreen: vi.fn(),
  setUserId: vi.fn(),
  setUserProperty: vi.fn(),
};
const segment = { track: vi.fn(), screen: vi.fn(), identify: vi.fn() };
const deviceInfo = { ...deviceInfoContextInitialValue, OS: 'android', model: 'Pixel' };

let analytics: VeskAnalytics;

beforeEach(() => {
  vi.resetAllMocks();
  vi.spyOn(console, 'log').mockImplementation(() => {});
  analytics = new VeskAnalytics(pinpoint, firebase, deviceInfo);
  analytics.setSegmentAPI(segment as unknown as Segment);
});

test('an event without parameters: only the first service gets the device info', () => {
  analytics.logEvent('start');
  expect(pinpoint.record.mock.lastCall?.[0]).toMatchObject({ name: 'start', attributes: { OS: 'android' } });
  expect(Object.keys(pinpoint.record.mock.lastCall?.[0].attributes)).toHaveLength(10);
  expect(firebase.logEvent.mock.calls).toEqual([['start']]);
  expect(segment.track).not.toHaveBeenCalled();
});

test('a parameter with the name of a device field wins in one service only', () => {
  analytics.logEvent('start', { OS: 'mine', count: 2 }, { seconds: 3 });
  expect(pinpoint.record.mock.lastCall?.[0]).toMatchObject({
    attributes: { OS: 'android', count: '2' },
    metrics: { seconds: 3 },
  });
  expect(segment.track.mock.lastCall?.[1]).toMatchObject({ OS: 'mine', device_model: 'Pixel' });
  expect(firebase.logEvent.mock.lastCall?.[1]).toMatchObject({ OS: 'android', count: 2 });
});

test('a string parameter gets its own field', () => {
  analytics.logEvent('end_mapping_failure', 'No camera');
  expect(pinpoint.record.mock.lastCall?.[0].attributes).not.toHaveProperty('parameters');
  expect(segment.track.mock.lastCall?.[1]).toMatchObject({ parameters: 'No camera' });
  expect(firebase.logEvent.mock.lastCall?.[1]).toMatchObject({ parameters: 'No camera', OS: 'android' });
});

test('rejected parameters are logged as a separate event', () => {
  analytics.logEvent('start', { good: 1, 'not good': 2 });
  expect(firebase.logEvent.mock.calls[0]?.[1]).toMatchObject({ good: 1 });
  expect(firebase.logEvent.mock.calls[1]).toEqual([
    'event_dropped_params',
    { 'not good': 2, eventName: 'start' },
  ]);
});

test('a failing service affects neither the caller nor the services before it', () => {
  const fail = () => {
    throw new Error('Unavailable');
  };
  pinpoint.record.mockImplementation(fail);
  analytics.logEvent('start', { a: 1 });
  expect(firebase.logEvent).toHaveBeenCalledOnce();
  segment.track.mockImplementation(fail);
  analytics.logEvent('start', { a: 1 });
  expect(firebase.logEvent).toHaveBeenCalledOnce();

  replace(crash, { setUserId: fail });
  analytics.setUserId('1');
  expect(firebase.setUserId).toHaveBeenCalledWith('1');
  expect(segment.identify).not.toHaveBeenCalled();
});

test('limits of event parameters', () => {
  const many = Object.fromEntries(Array.from({ length: 27 }, (_, i) => [`p${i}`, i]));
  expect(Object.keys(splitFirebaseParameters(many).skippedParams)).toEqual(['p25', 'p26']);
  const { params, skippedParams } = splitFirebaseParameters({
    empty: null,
    text: 'x'.repeat(150),
    record: {},
    _start: 1,
    google_name: 1,
    nothing: undefined,
    endless: Number.POSITIVE_INFINITY,
  });
  expect(params).toEqual({ empty: null, text: 'x'.repeat(100) });
  expect(Object.keys(skippedParams)).toEqual(['record', '_start', 'google_name', 'nothing', 'endless']);
});
