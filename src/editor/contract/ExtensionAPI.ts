import type { GenericCaster } from '#/host/casting/GenericCaster';
import type { ObjectSelectionAdapter } from '#/host/selection/ObjectSelectionAdapter';
import { type Camera, type LocalLayerSimulator, type NimbrelAPI, type Scene, Vector3 } from '#/runtime';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { OwnershipManager } from '../manipulation/OwnershipManager';
import { ExtensionActionEmitter } from './ExtensionActionEmitter';
import { ExtensionInputEmitter } from './ExtensionInputEmitter';

/** The size of the view in pixels. */
export interface Canvas {
  width: number;
  height: number;
}

/** An extension's access to its layer, space and device. */
export class ExtensionAPI {
  readonly scene: Scene;
  readonly inputEmitter: ExtensionInputEmitter;
  readonly actionEmitter: ExtensionActionEmitter;
  /** Only the owner's changes to an entity reach the other devices. */
  readonly ownership: OwnershipManager;
  readonly composerFlags: Readonly<Record<string, unknown>>;
  readonly uploadAsset?: HalcyraClient['createAsset'];
  readonly space: NimbrelAPI['space'];
  readonly ar: NimbrelAPI['ar'];
  viewMode: NimbrelAPI['viewMode'];
  /** The camera positions of the space's capture. */
  readonly getFramePositions: () => Promise<Vector3[]>;
  readonly graphQLClient: NimbrelAPI['graphQLClient'];
  readonly utils: NimbrelAPI['utils'];
  readonly viewUtils: NimbrelAPI['viewUtils'];
  readonly analytics: NimbrelAPI['analytics'];
  readonly userIsAuthenticated: boolean;
  readonly userCanEdit: boolean;

  constructor(
    api: NimbrelAPI,
    simulator: LocalLayerSimulator,
    readonly raycaster: Pick<GenericCaster, 'cast' | 'castWithRay'>,
    readonly selection: ObjectSelectionAdapter,
    readonly initialCanvas: Canvas,
    readonly initialCamera: Camera,
  ) {
    const { halcyraClient, layerSettings, space } = api;
    this.scene = simulator.getScene();
    this.inputEmitter = new ExtensionInputEmitter(api.inputEmitter);
    this.actionEmitter = new ExtensionActionEmitter(simulator);
    this.ownership = new OwnershipManager(simulator);
    this.composerFlags = {
      ...api.flagsManager.getValues(),
      ...(layerSettings.ignoreCropSavePolling && { ignoreCropSavePolling: true }),
    };
    if (halcyraClient) this.uploadAsset = (asset) => halcyraClient.createAsset(asset);
    this.space = space;
    this.ar = api.ar;
    this.viewMode = () => api.viewMode();
    this.getFramePositions = async () => {
      if (!space.mapID) return [];
      const frames = await halcyraClient.getFramesForMap(space.mapID);
      return frames.map(({ x, y, z }) => new Vector3(x, y, z));
    };
    this.graphQLClient = api.graphQLClient;
    this.utils = api.utils;
    this.viewUtils = api.viewUtils;
    this.analytics = api.analytics;
    this.userIsAuthenticated = layerSettings.isAuthenticated;
    this.userCanEdit = layerSettings.canEdit;
  }
}
