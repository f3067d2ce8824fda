import { Component } from '../scene/Component';
import { registryInstance } from '../scene/serializer/SerializerRegistry';
import { deg2rad } from '../utils/math';

export const CameraTypes = { Orthographic: 'Orthographic', Perspective: 'Perspective' } as const;

interface CameraState {
  /** One of `CameraTypes`. */
  cameraType: string;
  /** In radians. */
  fov: number;
  zoom: number;
  near: number;
  far: number;
}

/** Makes its entity a camera. */
export class CameraComponent extends Component<CameraState> {
  static readonly className = 'CameraComponent';
  static readonly schema: CameraState = {
    cameraType: CameraTypes.Perspective,
    fov: deg2rad(60),
    zoom: 4,
    near: 0.01,
    far: 10_000,
  };

  constructor(state: CameraState = { ...CameraComponent.schema }) {
    super(state);
  }
}

const NUMBERS = ['fov', 'zoom', 'near', 'far'] as const;

registryInstance.register(
  CameraComponent,
  (serializer, component) => {
    for (const name of NUMBERS) serializer.serializeNumber(name, component._state[name]);
    serializer.serializeString('cameraType', component._state.cameraType);
  },
  (deserializer) => {
    const state = { ...CameraComponent.schema };
    for (const name of NUMBERS) state[name] = deserializer.deserializeNumber(name);
    state.cameraType = deserializer.deserializeString('cameraType');
    return new CameraComponent(state);
  },
);
