import { Component, registryInstance } from '#/runtime';
import { ContactMaterial } from './ContactMaterial';
import { Vec3 } from './engineTypes';
import { materialUtils } from './materialUtils';
import { type CannonWorldState, createWorld } from './world';

export interface WorldSettings {
  materialNames: string[];
  /** Part of the stored format; always empty. */
  lastContacts: string[];
  gravity: Vec3;
  contactMaterials: ContactMaterial[];
}

/** A world's settings, and the world built from them. */
export class CannonWorldComponent extends Component<WorldSettings> {
  static readonly className = 'CannonWorldComponent';

  readonly worldState: CannonWorldState;
  private materialCount = 0;
  private contactMaterialCount = 0;

  constructor(state: WorldSettings) {
    super(state);
    this.worldState = createWorld(state.gravity);
    this.buildMaterials();
  }

  /** The world keeps the gravity that it was built with. Materials are rebuilt only when their number changes. */
  override setState({ gravity, ...lists }: Partial<WorldSettings>): void {
    if (gravity) this.getMutableState().gravity.copy(gravity);
    super.setState(lists);
    const { materialNames, contactMaterials } = this.state();
    if (
      materialNames.length !== this.materialCount ||
      contactMaterials.length !== this.contactMaterialCount
    ) {
      this.buildMaterials();
    }
  }

  private buildMaterials(): void {
    const { worldState } = this;
    const { world } = worldState;
    const { materialNames, contactMaterials } = this.state();
    for (const each of worldState.contactMaterials.values()) world.removeContactMaterial(each);
    worldState.contactMaterials.clear();
    worldState.materials.clear();

    for (const name of new Set(materialNames)) materialUtils.registerMaterial(worldState, name);
    for (const { m1, m2, options } of contactMaterials) {
      materialUtils.registerContactMaterial(worldState, m1, m2, options);
    }
    // Every registered material is new, so no body has one of them.
    for (const body of world.bodies) body.material = world.defaultMaterial;
    this.materialCount = materialNames.length;
    this.contactMaterialCount = contactMaterials.length;
  }
}

registryInstance.register(
  CannonWorldComponent,
  (serializer, component) => {
    const { materialNames, lastContacts, gravity, contactMaterials } = component.state();
    serializer.serializeStringArray('materialNames', materialNames);
    serializer.serializeStringArray('lastContacts', lastContacts);
    serializer.serializeAny('gravity', gravity);
    serializer.serializeNonPrimitiveArray('contactMaterials', contactMaterials, ContactMaterial);
  },
  (deserializer) => {
    const gravity = new Vec3().copy(deserializer.deserializeAny('gravity') as Vec3);
    const state: WorldSettings = { materialNames: [], lastContacts: [], gravity, contactMaterials: [] };
    deserializer.deserializeStringArray(state.materialNames, 'materialNames');
    deserializer.deserializeStringArray(state.lastContacts, 'lastContacts');
    deserializer.deserializeNonPrimitiveArray(state.contactMaterials, 'contactMaterials', ContactMaterial);
    return new CannonWorldComponent(state);
  },
);
