import { MockRaycaster } from '#/host/mocks/MockRaycaster';
import { MockSimulator } from '#/host/mocks/MockSimulator';
import { MockUAPI } from '#/host/mocks/MockUAPI';
import { ObjectSelectionAdapter } from '#/host/selection/ObjectSelectionAdapter';
import { registerObjectSelectionActionHandlers } from '#/host/selection/registerObjectSelectionActionHandlers';
import { Camera } from '#/runtime';
import { ExtensionAPI } from '../contract/ExtensionAPI';

const CANVAS = { width: 100, height: 100 };

/** An extension API without a device, network or backend. */
export class MockExtensionAPI extends ExtensionAPI {
  constructor() {
    const raycaster = new MockRaycaster();
    const simulator = new MockSimulator();
    const selection = new ObjectSelectionAdapter(
      raycaster,
      simulator,
      () => new Camera(),
      () => ({ ...CANVAS }),
    );
    const uapi = new MockUAPI();
    super(uapi, simulator, raycaster, selection, { ...CANVAS }, new Camera());
    registerObjectSelectionActionHandlers(simulator, uapi.space, [selection]);
  }
}
