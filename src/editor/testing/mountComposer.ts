import { MockKeyValueStore } from '#/host/mocks/MockKeyValueStore';
import { MockPlatformContext } from '#/host/mocks/MockPlatformContext';
import { MockSpaceInterface } from '#/host/mocks/MockSpaceInterface';
import { MockApplicationContext, MockUAPI } from '#/host/mocks/MockUAPI';
import {
  type ARService,
  createLayerSettings,
  InputEmitter,
  type KeyValueStore,
  type LayerSettings,
  type LayoutName,
  LifecycleInputs,
  NimbrelAPI,
  nonNull,
  type SpaceCtx,
  type ViewMode,
  ViewModes,
  type ViewUpdateInfo,
} from '#/runtime';
import { ComposerController } from '../composer/ComposerController';

export interface ComposerOptions {
  /** Flags that are not given are off. */
  flags?: Record<string, unknown>;
  settings?: Partial<LayerSettings>;
  /** By default a space without a room. */
  space?: SpaceCtx;
  kvs?: KeyValueStore;
  viewMode?: ViewMode;
  layout?: LayoutName;
  /** Overrides for an AR service that by default has no surfaces and no coordinate systems. */
  ar?: Partial<ARService>;
}

/** Creates the API that a host passes to the editor, without a view or a backend. */
export function createComposerAPI({
  flags = {},
  settings,
  space = new MockSpaceInterface(),
  kvs = new MockKeyValueStore(),
  viewMode = ViewModes.REMOTE,
  layout = 'Mobile',
  ar,
}: ComposerOptions = {}): NimbrelAPI {
  const platform = new MockPlatformContext();
  platform.viewUtils.setViewMode(viewMode);
  Object.assign(platform.ar, ar);
  platform.layout = () => layout;
  const application = new MockApplicationContext(platform);
  const flagsManager = { getValues: () => flags };
  return new NimbrelAPI(
    application,
    new MockUAPI().graphQLClient,
    kvs,
    new InputEmitter(),
    space,
    flagsManager,
    createLayerSettings(settings),
  );
}

const { FIXED_UPDATE, UPDATE, POST_UPDATE, UI_UPDATE } = LifecycleInputs;

/** Mounts the real editor for a test. */
export async function mountComposer(options?: ComposerOptions) {
  const api = createComposerAPI(options);
  const controller = new ComposerController();
  const info: ViewUpdateInfo = { name: 'test' };
  await controller.mount(api, info);
  const scene = nonNull(info.scene);
  const emit = (input: string, payload?: unknown) => api.inputEmitter.emit(input, payload);
  return {
    api,
    controller,
    scene,
    manager: nonNull(controller.extensionManager()),
    emit,
    /** Runs one frame. */
    step(deltaTime = 1 / 60) {
      for (const input of [FIXED_UPDATE, UPDATE, POST_UPDATE, UI_UPDATE]) emit(input, { deltaTime });
      scene.clean();
    },
    unmount: () => controller.unmount(),
  };
}
