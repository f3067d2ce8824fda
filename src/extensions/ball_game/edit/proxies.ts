import { assetUrl } from '#/core/config/assetUrl';
import { ManipulationExcluderComponent } from '#/editor/contract/ManipulationExcluderComponent';
import {
  type Component,
  type Entity,
  GLTFModelComponent,
  MaterialComponent,
  PersistenceType,
  type Scene,
  SphereGeometryComponent,
  Transform,
  TransformComponent,
  Vector3,
  VisibleComponent,
  VisibleFilters,
} from '#/runtime';
import { BallLocationComponent, InnerSurfaceComponent, OuterSurfaceComponent } from '../components';

const cylinder = () =>
  new GLTFModelComponent({ uri: assetUrl('prototyping/brisko/Placement_Cylinder.gltf') });
const hidden = () => new VisibleComponent({ visible: false });
const glass = (opacity: number) =>
  new MaterialComponent({ type: 'PHYSICAL', baseColor: 0xffffff, opacity, transparent: true });

/** Finds or creates the entity with the tag, and gives it those of the default components that it lacks. */
function getOrCreateProxy(
  scene: Scene,
  name: string,
  Tag: typeof InnerSurfaceComponent,
  defaults: Component[],
): Entity {
  const proxy =
    scene.tryGetFirstWithComponent(Tag) ??
    scene.createEntity({ name, persistence: PersistenceType.Scene }).attach(new Tag());
  for (const component of defaults) {
    if (!proxy.tryGetComponentByName(component.className)) proxy.attach(component);
  }
  return proxy;
}

/** Shows or hides the proxies that the scene holds, on this device only. Creates none. */
export function showProxies(scene: Scene, visible: boolean): void {
  // A scene saved while editing holds visible proxies, and in AR the game is not loaded to hide them.
  const mask = visible ? VisibleFilters.Remote : VisibleFilters.All;
  for (const Tag of [InnerSurfaceComponent, OuterSurfaceComponent, BallLocationComponent]) {
    const used = scene.tryGetFirstWithComponent(Tag);
    scene.forEachWithComponent(Tag, (proxy) =>
      proxy.tryGet(VisibleComponent)?.setVisibleHere(visible && proxy === used, mask),
    );
  }
}

/** Gives the level its position, its height and its smallest radius. */
export function getOrCreateInnerSurfaceProxy(scene: Scene): Entity {
  return getOrCreateProxy(scene, 'Brisko Inner Surface Proxy', InnerSurfaceComponent, [
    cylinder(),
    glass(0.8),
    new TransformComponent(),
    hidden(),
  ]);
}

/** Gives the level its largest radius. It moves with the inner proxy and cannot be selected. */
export function getOrCreateOuterSurfaceProxy(scene: Scene): Entity {
  const parent = getOrCreateInnerSurfaceProxy(scene).id();
  return getOrCreateProxy(scene, 'Brisko Outer Surface Proxy', OuterSurfaceComponent, [
    cylinder(),
    glass(0.8),
    new TransformComponent({ parent, transform: Transform.fromScale(new Vector3(1.2, 0.5, 1.2)) }),
    hidden(),
    new ManipulationExcluderComponent(),
  ]);
}

/** Gives the ball its size and the side on which it starts. */
export function getOrCreateBallProxy(scene: Scene): Entity {
  const transform = Transform.fromUniformScale(0.1);
  transform.position.x = 1.5;
  return getOrCreateProxy(scene, 'Brisko Ball Location', BallLocationComponent, [
    new TransformComponent({ transform }),
    hidden(),
    glass(0.5),
    SphereGeometryComponent.create(1, 10, 10),
  ]);
}
