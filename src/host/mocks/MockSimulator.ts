import { CameraComponent, LocalLayerSimulator, Scene, TransformComponent } from '#/runtime';

/** Runs actions on this device only, in a scene that has nothing but a main camera. */
export class MockSimulator extends LocalLayerSimulator {
  constructor() {
    const scene = new Scene();
    scene._createMainCamera('mainCamera').attach(new TransformComponent()).attach(new CameraComponent());
    super(scene);
  }
}
