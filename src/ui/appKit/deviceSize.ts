import { Dimensions } from './Dimensions';

export const DEVICE_SIZE = { LARGE: 'LARGE', REGULAR: 'REGULAR', SMALL: 'SMALL' } as const;

export type DeviceSize = keyof typeof DEVICE_SIZE;

const LARGE_MIN_HEIGHT = 812;

export function getDeviceSize(): 'LARGE' | 'REGULAR' {
  return Dimensions.get('window').height >= LARGE_MIN_HEIGHT ? DEVICE_SIZE.LARGE : DEVICE_SIZE.REGULAR;
}
