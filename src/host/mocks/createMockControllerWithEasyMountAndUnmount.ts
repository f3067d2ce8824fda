import type { LayerSimulator, NimbrelAPI, Scene } from '#/runtime';
import { GenericCaster } from '../casting/GenericCaster';
import { createMockSimulator } from './createMockSimulator';
import { MockController } from './MockController';
import { MockUAPI } from './MockUAPI';

interface MountedMock {
  controller(): MockController;
  uapi(): NimbrelAPI;
  raycaster(): GenericCaster;
  scene(): Scene;
  simulator(): LayerSimulator;
}

/** Creates the empty layer and its environment, mounted. */
export async function createMockControllerWithEasyMountAndUnmount({
  initialFlags,
}: {
  initialFlags?: Readonly<Record<string, unknown>>;
} = {}): Promise<MountedMock> {
  const simulator = await createMockSimulator();
  const uapi = new MockUAPI(initialFlags);
  const raycaster = new GenericCaster(uapi);
  const controller = new MockController();
  controller.setScene(simulator.getScene());
  controller.mount(uapi);
  return {
    controller: () => controller,
    uapi: () => uapi,
    raycaster: () => raycaster,
    scene: () => controller.getScene(),
    simulator: () => simulator,
  };
}
