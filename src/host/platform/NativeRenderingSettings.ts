import type { OxlView } from '#/platform/ar/types';
import type { RenderingSettings } from '#/runtime';

/** The native renderer's settings for the camera image and the scenes. */
export class NativeRenderingSettings implements RenderingSettings {
  constructor(private readonly view: Pick<OxlView, keyof RenderingSettings>) {}

  setAmbientLightEstimation(value: boolean): void {
    this.view.setAmbientLightEstimation(value);
  }

  setBloom(value: number): void {
    this.view.setBloom(value);
  }

  setGrayscale(value: number): void {
    this.view.setGrayscale(value);
  }

  setMinFeaturePointAccumulationDistance(value: number): void {
    this.view.setMinFeaturePointAccumulationDistance(value);
  }

  setDarkness(value: number): void {
    this.view.setDarkness(value);
  }
}
