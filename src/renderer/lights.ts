import { AmbientLight, DirectionalLight, type Light, PointLight } from 'three';
import type { RenderedComponent } from './componentNames';
import { numberOf, type State } from './states';

/** A directional light shines along the forward axis of its entity. */
function directional(): Light {
  const light = new DirectionalLight();
  light.position.set(0, 0, 0);
  light.target.position.set(0, 0, -1);
  light.add(light.target);
  return light;
}

export const LIGHTS: ReadonlyMap<string, () => Light> = new Map<RenderedComponent, () => Light>([
  ['AmbientLightComponent', () => new AmbientLight()],
  ['DirectionalLightComponent', directional],
  ['PointLightComponent', () => new PointLight()],
]);

export function setLight(light: Light, state: State): void {
  light.color.setHex(numberOf(state.color, 0xffffff));
  light.intensity = numberOf(state.intensity, light instanceof AmbientLight ? 0.5 : 1);
  if (light instanceof PointLight) light.distance = numberOf(state.distance, 0);
}
