import { PersistenceType, type Scene } from '#/runtime';
import { PublishedGameComponent } from '../components';

/** Adds the marker that puts visitors into the game. It reaches them through the stored scene. */
export function publishGame(scene: Scene): void {
  unpublishGame(scene);
  scene
    .createEntity({ name: 'Brisko Game Published', persistence: PersistenceType.Scene })
    .attach(new PublishedGameComponent());
}

export function unpublishGame(scene: Scene): void {
  scene.forEachWithComponent(PublishedGameComponent, (marker) => marker.removeForAll());
}

export function isGamePublished(scene: Scene): boolean {
  return scene.componentCount(PublishedGameComponent) > 0;
}

/** A published game takes the focus when its space opens. */
export const shouldAutofocusBriskoExtension = isGamePublished;
