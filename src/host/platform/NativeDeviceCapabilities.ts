import type { OxlView } from '#/platform/ar/types';
import type { DeviceCapabilities } from '#/runtime';

export class NativeDeviceCapabilities implements DeviceCapabilities {
  constructor(private readonly view: Pick<OxlView, 'getFillRateClass'>) {}

  getFillRateClass(callback: (fillRateClass: number) => void): void {
    this.view.getFillRateClass(callback);
  }
}
