/*
 * Supplies a scene with a main camera and joins a room through a `MockSynchronizer` when mounted.
 * A custom scene has to be set before `mount`, after which `setScene` throws.
 */
import { type NimbrelAPI, Scene } from '#/runtime';
import { OxlError } from '#/runtime/errors/OxlError';
import type { LayerController } from '../types';
import { MockSynchronizer } from './MockSynchronizer';

const MAIN_CAMERA = 'mainCamera';

/** The empty layer, with an in-process room. Spaces without a layer run it. */
export class MockController implements LayerController {
  private scene = new Scene();
  private readonly synchronizer = new MockSynchronizer(this.scene);
  private isMounted = false;

  constructor() {
    this.scene._createMainCamera(MAIN_CAMERA);
  }

  getScene(): Scene {
    return this.scene;
  }

  setScene(scene: Scene): void {
    if (this.isMounted) throw new OxlError('please call set scene before mounting this mock controller');
    this.scene = scene;
    // A camera that the given scene already has is kept.
    if (!hasMainCamera(scene)) scene._createMainCamera(MAIN_CAMERA);
  }

  mount({ space }: NimbrelAPI): void {
    this.isMounted = true;
    // The join is not awaited, so `mount` returns before the room is ready. An empty room name
    // also falls back to the default.
    this.synchronizer.setup(space.roomName || 'mockRoom');
  }

  unmount(): Promise<void> {
    return this.synchronizer.destroy();
  }

  simulator(): null {
    return null;
  }

  createUi(): null {
    return null;
  }
}

/**
 * Takes any error from `getMainCamera` to mean that there is no camera.
 */
function hasMainCamera(scene: Scene): boolean {
  try {
    scene.getMainCamera();
    return true;
  } catch {
    return false;
  }
}
