import type { AnimationClip, Object3D } from 'three';
import type { Assets } from './Assets';
import type { RenderedComponent } from './componentNames';
import { GEOMETRIES } from './geometries';
import { bareMesh } from './Shape';
import { numberOf, type State, stringOf } from './states';
import { textGeometry } from './textGeometry';

/** A component's geometry or model, before transform, material and instancing. */
export interface Source {
  object: Object3D;
  animations: AnimationClip[];
  release(): void;
}

const MODELS = new Set<string>([
  'GLTFModelComponent',
  'PLYModelComponent',
  'PLYMeshModelComponent',
] satisfies RenderedComponent[]);
const TEXT: RenderedComponent = 'TextGeometryComponent';

export const hasBody = (className: string) =>
  GEOMETRIES.has(className) || MODELS.has(className) || className === TEXT;

/** States with the same key share a body; "" means none. */
export function bodyKey(className: string, state: State, assets: Assets): string {
  if (MODELS.has(className)) return assets.hasModel(stringOf(state.uri)) ? stringOf(state.uri) : '';
  if (className === TEXT && !stringOf(state.text).trim()) return '';
  return JSON.stringify(state);
}

export async function loadSource(className: string, state: State, assets: Assets): Promise<Source> {
  if (className === TEXT) {
    return geometrySource(
      await textGeometry(stringOf(state.text), stringOf(state.font), numberOf(state.extrusionDepth, 0)),
    );
  }
  const uri = stringOf(state.uri);
  const { object, animations } = await assets.models.acquire(uri);
  return { object, animations, release: () => assets.models.release(uri) };
}

/** Returns the body of a component that needs no download. */
export function readySource(className: string, state: State): Source | undefined {
  const build = GEOMETRIES.get(className);
  return build && geometrySource(build(state));
}

function geometrySource(geometry: Parameters<typeof bareMesh>[0]): Source {
  return { object: bareMesh(geometry), animations: [], release: () => geometry.dispose() };
}
