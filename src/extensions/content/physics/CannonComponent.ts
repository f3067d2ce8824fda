import { Body, Shape } from 'cannon-es';
import { Component, type ComponentClass, registryInstance, TransformComponent } from '#/runtime';
import { OxlError } from '#/runtime/errors/OxlError';
import {
  type BodyShape,
  type BodyType,
  BodyTypes,
  readOptionalNumbers,
  writeOptionalNumbers,
} from './engineTypes';
import { KineticComponent } from './KineticComponent';

export interface CannonState {
  mass: number;
  type: BodyType;
  shape: BodyShape;
  /** Two bodies are tested for contact only if each one's group shares a bit with the other's mask. */
  collisionFilterGroup?: number;
  collisionFilterMask?: number;
  materialName?: string;
  /** 0 makes the body a trigger: it reports contacts and deflects nothing. */
  collisionResponse?: number;
}

const OPTIONAL_NUMBERS = ['collisionFilterGroup', 'collisionFilterMask', 'collisionResponse'] as const;
const DEFAULT_FILTER_GROUP = 1;
const DEFAULT_FILTER_MASK = -1;

/** An engine body with a reference to its component. */
export class EntityBody extends Body {
  /** Set while the body is in a world. */
  component: CannonComponent | null = null;
  name = '';
}

/**
 * A rigid body. Its entity also needs a `KineticComponent` and a `TransformComponent`. The body's pose is the entity's
 * local transform, so all bodies of a world must share one parent.
 */
export class CannonComponent extends Component<CannonState> {
  static readonly className = 'CannonComponent';

  readonly body: EntityBody;
  private isInitialized = false;

  constructor(state: CannonState) {
    super(state);
    const { mass, type, shape, collisionFilterGroup, collisionFilterMask } = state;
    this.body = new EntityBody({ mass, type, shape, collisionFilterGroup, collisionFilterMask });
    this.body.collisionResponse = state.collisionResponse !== 0;
  }

  /** Copies the settings, velocities and pose into the body: all of them at first, later those changed in this frame. */
  syncToCannon(): void {
    this.assertAttached('syncToCannon');
    const { body } = this;
    const isNew = !this.isInitialized;
    if (isNew || this.isDirty()) this.applySettings();

    const kinetic = this.companion(KineticComponent, 'syncToCannon');
    if (isNew || kinetic.isDirty()) {
      body.velocity.copy(kinetic.state().velocity);
      body.angularVelocity.copy(kinetic.state().angularVelocity);
    }

    const transform = this.companion(TransformComponent, 'syncToCannon');
    if (isNew || transform.isDirty()) {
      const { position, quaternion } = transform.state().transform;
      body.position.set(position.x, position.y, position.z);
      body.quaternion.set(quaternion.x, quaternion.y, quaternion.z, quaternion.w);
      body.aabbNeedsUpdate = true;
    }
    this.isInitialized = true;
  }

  /** Copies the pose and velocities of a dynamic body into the entity. */
  syncFromCannon(): void {
    this.assertAttached('syncFromCannon');
    const { body } = this;
    if (body.type !== BodyTypes.Dynamic) return;
    const { position, quaternion } = this.entity().transform().getMutableState().transform;
    position.copy(body.position);
    quaternion.set(body.quaternion.x, body.quaternion.y, body.quaternion.z, body.quaternion.w);
    const { velocity, angularVelocity } = this.companion(
      KineticComponent,
      'syncFromCannon',
    ).getMutableState();
    velocity.copy(body.velocity);
    angularVelocity.copy(body.angularVelocity);
  }

  private applySettings(): void {
    const { body } = this;
    const { mass, type, shape, collisionFilterGroup, collisionFilterMask } = this.state();
    const [current] = body.shapes;
    if (current && current !== shape) body.removeShape(current).addShape(shape);
    body.mass = mass;
    body.type = type;
    body.collisionFilterGroup = collisionFilterGroup ?? DEFAULT_FILTER_GROUP;
    body.collisionFilterMask = collisionFilterMask ?? DEFAULT_FILTER_MASK;
    body.updateMassProperties();
    body.updateBoundingRadius();
    body.name = this.entity().name() || body.name;
  }

  private assertAttached(operation: string): void {
    if (!this.isAttached())
      throw new OxlError(`Cannot ${operation}, CannonComponent not attached to an entity`);
  }

  private companion<C extends Component>(type: ComponentClass<C>, operation: string): C {
    const entity = this.entity();
    const component = entity.tryGet(type);
    if (component) return component;
    throw new OxlError(
      `'${entity.name()}' cannot ${operation}, CannonComponent is not alongside a ${type.className}`,
    );
  }
}

registryInstance.register(
  CannonComponent,
  (serializer, component) => {
    const state = component.state();
    serializer.serializeNumber('mass', state.mass);
    serializer.serializeNumber('type', state.type);
    serializer.serializeAny('shape', state.shape);
    serializer.serializeString('materialName', state.materialName);
    writeOptionalNumbers(serializer, OPTIONAL_NUMBERS, state);
  },
  (deserializer) => {
    const shape = deserializer.deserializeAny('shape');
    if (!(shape instanceof Shape)) throw new OxlError('Expected a physics shape under "shape"');
    const materialName = deserializer.deserializeString('materialName', true);
    return new CannonComponent({
      mass: deserializer.deserializeNumber('mass'),
      type: deserializer.deserializeNumber('type') as BodyType,
      shape: shape as BodyShape,
      ...(materialName !== undefined && { materialName }),
      ...readOptionalNumbers(deserializer, OPTIONAL_NUMBERS),
    });
  },
);
