/*
 * Describes a primitive shape as a type name plus a bag of parameters, and defines how that pair
 * is serialized. The factories fill the parameters from `SHAPES`, while writing and reading go by
 * `SCHEMAS`, whose defaults differ for spheres. The type is also written on its own as
 * `procGeoType`, because the reader needs it to pick the schema before it can decode the rest.
 */
import { Component } from '../scene/Component';
import { DEFAULT_KEY } from '../scene/serializer/JsonSerializer';
import { registryInstance } from '../scene/serializer/SerializerRegistry';
import { SHAPES, withValues } from './shapes';

type Shape = keyof typeof SHAPES;
type Parameters = Record<string, unknown>;

export const ProceduralGeometryTypes = {
  INVALID: 'INVALID',
  PLANE: 'PLANE',
  BOX: 'BOX',
  SPHERE: 'SPHERE',
  RING: 'RING',
  TORUS: 'TORUS',
  CYLINDER: 'CYLINDER',
  CONE: 'CONE',
} as const;

interface ProceduralModelState {
  /** One of `ProceduralGeometryTypes`. */
  type?: string;
  parameters?: Parameters;
}

/** Defaults of the serialized form, which predate the factory defaults. */
const SCHEMAS = new Map<string, Parameters>(
  Object.entries({ ...SHAPES, SPHERE: { radius: 1, widthSegments: 1, heightSegments: 1 } }),
);

/**
 * Arguments are matched to keys by position, so `createBox(2)` sets `width` to 2 and leaves the
 * other five fields at 1.
 */
function factory<S extends Shape>(type: S) {
  type Fields = (typeof SHAPES)[S];
  return (...values: Array<Fields[keyof Fields] | undefined>) =>
    new ProceduralModelComponent({ type, parameters: withValues(SHAPES[type], values) as Parameters });
}

/** A primitive shape. Factory arguments follow the key order in `SHAPES`. */
export class ProceduralModelComponent extends Component<ProceduralModelState> {
  static readonly className = 'ProceduralModelComponent';

  static readonly createPlane = factory('PLANE');
  static readonly createBox = factory('BOX');
  static readonly createSphere = factory('SPHERE');
  static readonly createRing = factory('RING');
  static readonly createTorus = factory('TORUS');
  static readonly createCylinder = factory('CYLINDER');
  static readonly createCone = factory('CONE');

  constructor(state: ProceduralModelState = { type: ProceduralGeometryTypes.INVALID, parameters: {} }) {
    super(state);
  }
}

registryInstance.register(
  ProceduralModelComponent,
  (serializer, component) => {
    const { type = ProceduralGeometryTypes.INVALID, parameters = {} } = component._state;
    serializer.serializeString('procGeoType', type);
    const schema = SCHEMAS.get(type);
    // Copying only the names in the schema drops foreign parameters, such as a `color` set on a
    // box. A type without a schema, `INVALID` included, is stored as an empty object.
    const stored = schema && {
      type,
      parameters: Object.fromEntries(Object.keys(schema).map((name) => [name, parameters[name]])),
    };
    serializer.serializeJson(DEFAULT_KEY, stored ?? {}, schema);
  },
  (deserializer) => {
    const schema = SCHEMAS.get(deserializer.deserializeString('procGeoType'));
    return new ProceduralModelComponent(deserializer.deserializeJson({}, DEFAULT_KEY, schema));
  },
);
