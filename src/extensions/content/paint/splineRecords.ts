import {
  type EntityID,
  type JsonDeserializer,
  type JsonSerializer,
  registryInstance,
  Transform,
  Vector2,
  Vector3,
} from '#/runtime';

const POINT_KEYS = [
  ['position', 'p'],
  ['forward', 'dp'],
  ['up', 'u'],
  ['upPrime', 'du'],
] as const;

/** A point that a stroke passes through. Only the painting device keeps them. */
export class SplineControlPoint {
  static readonly className = 'SplineControlPoint';

  readonly position = new Vector3();
  /** The Hermite tangent; its length shapes the curve. */
  readonly forward = new Vector3();
  readonly up = new Vector3();
  /** The unit direction in which `up` changed since the previous point. */
  readonly upPrime = new Vector3();
  /** The arc length from the stroke's start. */
  distance = 0;
  /** The thickness fractions at the start, middle and end of the segment that begins here. */
  readonly thick = new Vector3();
  /** The fractions along that segment where the start ramp ends (x) and the end ramp begins (y). */
  readonly midThickProgress = new Vector2();

  /** Leaves the thickness profile as it is. */
  copy(other: SplineControlPoint): this {
    for (const [field] of POINT_KEYS) this[field].copy(other[field]);
    this.distance = other.distance;
    return this;
  }

  clone(): SplineControlPoint {
    return new SplineControlPoint().copy(this);
  }

  static serialize(serializer: JsonSerializer, point: SplineControlPoint): void {
    for (const [field, key] of POINT_KEYS) serializer.serializeNonPrimitive(key, point[field]);
    serializer.serializeNumber('distance', point.distance);
    serializer.serializeNonPrimitive('thick', point.thick);
    serializer.serializeNonPrimitive('mtp', point.midThickProgress);
  }

  static deserialize(deserializer: JsonDeserializer): SplineControlPoint {
    const point = new SplineControlPoint();
    for (const [field, key] of POINT_KEYS)
      point[field].copy(deserializer.deserializeNonPrimitive(key, Vector3));
    point.distance = deserializer.deserializeNumber('distance');
    point.thick.copy(deserializer.deserializeNonPrimitive('thick', Vector3));
    point.midThickProgress.copy(deserializer.deserializeNonPrimitive('mtp', Vector2));
    return point;
  }
}

/** The uniforms of a segment that are 3-vectors, in wire order. */
export const VECTOR3_UNIFORMS = ['p0', 'p1', 'f0', 'f1', 'u0', 'u1', 'uu0', 'uu1', 'thick'] as const;

export type SplineUniformFields = Record<(typeof VECTOR3_UNIFORMS)[number], Vector3> & {
  midThickProgress: Vector2;
};

/** The instanced uniforms of one segment. It keeps any fields that it is given; the ten known ones are serialized. */
export class SplineUniforms {
  static readonly className = 'SplineUniforms';

  constructor(fields: Partial<SplineUniformFields> = {}) {
    Object.assign(this, fields);
  }

  /** Copies of the values that describe the segment between two control points. */
  static between(from: SplineControlPoint, to: SplineControlPoint): SplineUniforms & SplineUniformFields {
    return new SplineUniforms({
      p0: from.position.clone(),
      p1: to.position.clone(),
      f0: from.forward.clone(),
      f1: to.forward.clone(),
      u0: from.up.clone(),
      u1: to.up.clone(),
      uu0: from.upPrime.clone(),
      uu1: to.upPrime.clone(),
      thick: from.thick.clone(),
      midThickProgress: from.midThickProgress.clone(),
    }) as SplineUniformFields;
  }

  static serialize(serializer: JsonSerializer, uniforms: SplineUniforms): void {
    const fields = uniforms as SplineUniformFields;
    for (const key of VECTOR3_UNIFORMS) serializer.serializeNonPrimitive(key, fields[key]);
    serializer.serializeNonPrimitive('midThickProgress', fields.midThickProgress);
  }

  static deserialize(deserializer: JsonDeserializer): SplineUniforms {
    const fields = new SplineUniforms() as SplineUniformFields;
    for (const key of VECTOR3_UNIFORMS) fields[key] = deserializer.deserializeNonPrimitive(key, Vector3);
    fields.midThickProgress = deserializer.deserializeNonPrimitive('midThickProgress', Vector2);
    return fields;
  }
}

/** One segment of a stroke: an instance of the tube model. */
export class SplineInstanceState {
  static readonly className = 'SplineInstanceState';

  constructor(
    readonly transform: Transform,
    readonly uniforms: SplineUniforms & SplineUniformFields,
  ) {}

  static serialize(serializer: JsonSerializer, state: SplineInstanceState): void {
    serializer.serializeNonPrimitive('t', state.transform);
    serializer.serializeNonPrimitive('u', state.uniforms);
  }

  static deserialize(deserializer: JsonDeserializer): SplineInstanceState {
    return new SplineInstanceState(
      deserializer.deserializeNonPrimitive('t', Transform),
      deserializer.deserializeNonPrimitive('u', SplineUniforms) as SplineUniformFields,
    );
  }
}

/** The payload of INSTANCE_ADD. */
export class SplineAdd {
  static readonly className = 'SplineAdd';

  constructor(
    readonly entityID: EntityID,
    readonly instanceState: SplineInstanceState,
  ) {}

  static serialize(serializer: JsonSerializer, add: SplineAdd): void {
    serializer.serializeNumber('e', add.entityID);
    serializer.serializeNonPrimitive('s', add.instanceState);
  }

  static deserialize(deserializer: JsonDeserializer): SplineAdd {
    return new SplineAdd(
      deserializer.deserializeNumber('e'),
      deserializer.deserializeNonPrimitive('s', SplineInstanceState),
    );
  }
}

/** The payload of INSTANCE_UPDATE. */
export class SplineUpdate {
  static readonly className = 'SplineUpdate';

  constructor(
    readonly entityID: EntityID,
    /** By instance id. */
    readonly instanceUpdateMap: Map<number, SplineInstanceState>,
  ) {}

  static serialize(serializer: JsonSerializer, update: SplineUpdate): void {
    serializer.serializeNumber('e', update.entityID);
    serializer.serializeNumberNonPrimitiveMap('m', update.instanceUpdateMap, SplineInstanceState);
  }

  static deserialize(deserializer: JsonDeserializer): SplineUpdate {
    const update = new SplineUpdate(deserializer.deserializeNumber('e'), new Map());
    deserializer.deserializeNumberNonPrimitiveMap(update.instanceUpdateMap, 'm', SplineInstanceState);
    return update;
  }
}

for (const type of [SplineControlPoint, SplineUniforms, SplineInstanceState, SplineAdd, SplineUpdate]) {
  registryInstance.register<never>(type as never, type.serialize, type.deserialize as never);
}
