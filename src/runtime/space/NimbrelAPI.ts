import type { ApolloClient } from '@apollo/client';
import type { HalcyraClient } from '../http/HalcyraClient';
import type { InputEmitter } from '../input/InputEmitter';
import type { KeyValueStore } from '../sync/KeyValueStore';
import type { Analytics } from './Analytics';
import type { ApplicationContext } from './ApplicationContext';
import { createLayerSettings, type LayerSettings } from './layerSettings';
import type {
  ARService,
  DeviceCapabilities,
  DeviceStorage,
  LayoutName,
  PlatformUtils,
  RenderingSettings,
} from './PlatformContext';
import type { SpaceCtx } from './SpaceCtx';
import type { ViewMode, ViewUtils } from './ViewUtils';

export interface FlagsManager {
  /** Unknown flags are omitted and count as off. */
  getValues(): Readonly<Record<string, unknown>>;
}

/** The API passed to a layer on mount. Its functions are bound. */
export class NimbrelAPI {
  readonly ar: ARService;
  readonly layout: () => LayoutName;
  readonly setLayout: (layout: LayoutName) => void;
  readonly viewMode: () => ViewMode;
  readonly renderingSettings: RenderingSettings;
  readonly deviceCapabilities: DeviceCapabilities;
  readonly storage: DeviceStorage | null;
  readonly utils: PlatformUtils;
  readonly viewUtils: ViewUtils;
  readonly analytics: Analytics;
  readonly halcyraClient: HalcyraClient;

  constructor(
    { platformContext, halcyraClient }: ApplicationContext,
    readonly graphQLClient: ApolloClient,
    readonly kvs: KeyValueStore,
    readonly inputEmitter: InputEmitter,
    readonly space: SpaceCtx,
    readonly flagsManager: FlagsManager,
    readonly layerSettings: LayerSettings = createLayerSettings(),
  ) {
    this.ar = platformContext.ar;
    this.layout = () => platformContext.layout();
    this.setLayout = (layout) => platformContext.setLayout(layout);
    this.viewMode = () => platformContext.viewUtils.viewMode();
    this.renderingSettings = platformContext.renderingSettings;
    this.deviceCapabilities = platformContext.deviceCapabilities;
    this.storage = platformContext.storage;
    this.utils = platformContext.utils;
    this.viewUtils = platformContext.viewUtils;
    this.analytics = platformContext.analytics;
    this.halcyraClient = halcyraClient;
  }
}
