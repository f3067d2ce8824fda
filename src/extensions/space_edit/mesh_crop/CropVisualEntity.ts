import { ManipulationExcluderComponent } from '#/editor/contract/ManipulationExcluderComponent';
import {
  type Entity,
  MaterialComponent,
  type MaterialState,
  PersistenceType,
  type Scene,
  Transform,
  TransformComponent,
  VisibleComponent,
  VisibleFilters,
} from '#/runtime';

/** Creates an entity that is neither stored nor shared, and returns its transform. */
export function createCropNode(
  scene: Scene,
  name: string,
  transform = new Transform(),
  parent: TransformComponent | null = null,
): TransformComponent {
  return scene
    .createEntity({ name, persistence: PersistenceType.None })
    .attach(new TransformComponent({ transform, parent: parent?.entity().id() }))
    .transform();
}

/** An unlit, unselectable piece of the crop box. It is not rendered before `makeReadyToShow`. */
export class CropVisualEntity {
  private readonly node: TransformComponent;
  private readonly material = new MaterialComponent({
    type: 'UNLIT',
    baseColor: 0xffffff,
    doubleSided: false,
  });
  private readonly visibility = new VisibleComponent({ visible: false, mask: VisibleFilters.None });

  constructor(scene: Scene, transform?: Transform, parent?: TransformComponent) {
    this.node = createCropNode(scene, 'Crop Visual Entity', transform, parent);
    this.entity().attach(new ManipulationExcluderComponent()).attach(this.material).attach(this.visibility);
  }

  entity(): Entity {
    return this.node.entity();
  }

  transform(): TransformComponent {
    return this.node;
  }

  setVisible(visible: boolean): void {
    this.visibility.setVisible(visible);
  }

  setMaterial(state: Partial<MaterialState>): void {
    this.material.setState(state);
  }

  setBaseColor(baseColor: number): void {
    this.setMaterial({ baseColor });
  }

  setDoubleSided(doubleSided: boolean): void {
    this.setMaterial({ doubleSided });
  }

  makeReadyToShow(): void {
    this.visibility.setState({ mask: VisibleFilters.All });
  }
}
