import { CameraComponent, LocalLayerSimulator, Scene, TransformComponent } from '#/runtime';

/** Runs actions locally, in a scene that only has a main camera. */
export class MockSimulator extends LocalLayerSimulator {
  constructor() {
    const scene = new Scene();
    scene._createMainCamera('mainCamera').attach(new TransformComponent()).attach(new CameraComponent());
    super(scene);
  }
}
