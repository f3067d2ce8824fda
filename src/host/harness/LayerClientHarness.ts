import type { ApolloClient } from '@apollo/client';
import type { ReactElement } from 'react';
import {
  ApplicationContext,
  AssetLib,
  AudioManager,
  type Input,
  InputEmitter,
  type KeyValueStore,
  LayerRemoteStorage,
  LifecycleInputs,
  type LifecyclePayload,
  log,
  type MapDataServiceInterface,
  NimbrelAPI,
  type PayloadOf,
  type PlatformContext,
  type ViewInterface,
  type ViewUpdateInfo,
} from '#/runtime';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { registerStudioActionHandlers } from '../platform/studio/registerStudioActionHandlers';
import type { HarnessSetup, InputReceiver, LayerController } from '../types';
import { catchAllFirewall } from './catchAllFirewall';
import { withPermissions } from './layerPermissions';

interface QueuedInput {
  input: Input;
  payload: unknown;
  count: number;
}

interface MountedLayer {
  readonly controller: LayerController;
  readonly roomName: string;
  readonly uapi: NimbrelAPI;
}

/** In seconds. */
const FIXED_STEP = 1 / 60;
const FIXED_PAYLOAD: LifecyclePayload = { deltaTime: FIXED_STEP };

/** Ten seconds. A layer that was paused for longer skips the rest. */
const MAX_FIXED_STEPS = 600;

const { PRE_UPDATE, FIXED_UPDATE, UPDATE, POST_UPDATE, UI_UPDATE } = LifecycleInputs;

const nowInSeconds = () => Date.now() * 0.001;

/** Hosts one layer at a time. Time and inputs reach the layer only through here. */
export class LayerClientHarness implements InputReceiver {
  /** Called when the layer's UI or its active state may have changed. */
  onRequestUIUpdate?: (() => void) | null;
  /** The layer's UI, which screens render above the 3D view. */
  _layerUI: ReactElement | null = null;

  private readonly harnessEmitter = new InputEmitter();
  private layerEmitter = new InputEmitter();
  private readonly viewUpdateInfo: ViewUpdateInfo = { name: '', assetLib: null, scene: null };
  private mapDataService: MapDataServiceInterface | null = null;
  private layer: MountedLayer | null = null;
  private active = true;
  private valid = false;
  private isPaused = false;
  private queue: QueuedInput[] = [];
  /** The latest pending setup or destroy. */
  private pending: Promise<unknown> | null = null;
  private lastUpdate = 0;
  private lastFixedUpdate = 0;
  /** Reused in every frame. */
  private readonly framePayload: LifecyclePayload = { deltaTime: 0 };

  constructor(
    private readonly platformContext: PlatformContext,
    private readonly halcyraClient: HalcyraClient,
    private graphQLClient: ApolloClient,
    private readonly kvs: KeyValueStore | null | undefined,
    public view: ViewInterface | null,
  ) {}

  /** Mounts a layer. A failure is logged, and leaves the harness without a layer. */
  setup(setup: HarnessSetup): Promise<void> {
    return this.enqueue(async () => {
      this.layerEmitter = setup.emitter ?? new InputEmitter();
      await catchAllFirewall(() => this.mount(setup), 'Failed to initialize LayerClient');
    });
  }

  /** Unmounts the layer, after any pending mount. */
  destroy(): Promise<void> {
    return this.enqueue(async () => {
      if (this.valid && this.layer) this.unmount(this.layer);
      this._layerUI = null;
      this.onRequestUIUpdate?.();
    });
  }

  /** Runs one frame of the layer. */
  step(): void {
    if (!this.isActive()) return;
    const now = nowInSeconds();
    const payload = this.framePayload;
    // The clock may have been set back.
    payload.deltaTime = Math.max(0, now - this.lastUpdate);
    this.emit(PRE_UPDATE, payload);
    const dueSteps = Math.floor((now - this.lastFixedUpdate) / FIXED_STEP);
    this.emit(FIXED_UPDATE, FIXED_PAYLOAD, Math.min(dueSteps, MAX_FIXED_STEPS));
    this.lastFixedUpdate += dueSteps * FIXED_STEP;
    this.emit(UPDATE, payload);
    this.emit(POST_UPDATE, payload);
    this.emit(UI_UPDATE, payload);
    this.lastUpdate = now;
  }

  emit<I extends Input>(input: I, payload?: PayloadOf<I>, count?: number): void;
  emit(input: Input, payload?: unknown, count = 1): void {
    const isActive = this.isActive();
    if (isActive && this.isPaused) {
      this.queue.push({ input, payload, count });
      return;
    }
    for (let i = 0; i < count; i++) {
      this.harnessEmitter.emit(input, payload);
      if (isActive) this.layerEmitter.emit(input, payload);
    }
  }

  /** Starts queueing the inputs of an active layer. */
  pauseEmitter(): void {
    this.isPaused = true;
  }

  /** Delivers the queued inputs in order. */
  resumeEmitter(): void {
    this.isPaused = false;
    if (this.queue.length === 0) return;
    // Dequeue first, so that a throwing handler does not get the same input in every frame.
    const queued = this.queue;
    this.queue = [];
    const failures: unknown[] = [];
    for (const { input, payload, count } of queued) {
      try {
        catchAllFirewall(() => this.emit(input, payload, count), 'Error in game tick!');
      } catch (error) {
        failures.push(error);
      }
    }
    if (failures.length > 0) throw failures[0];
  }

  /** Runs and shows the layer, or pauses and hides it. */
  setActive(isActive: boolean): void {
    this.active = isActive;
    if (!this.valid || !this.layer) return;
    if (isActive) this.view?.showScene(this.layer.roomName);
    else this.view?.hideScene(this.layer.roomName);
    this.onRequestUIUpdate?.();
  }

  isActive(): boolean {
    return this.active && this.valid;
  }

  /** Applies to layers mounted from now on. */
  setGraphQLClient(client: ApolloClient): void {
    this.graphQLClient = client;
  }

  uapi(): NimbrelAPI | undefined {
    return this.layer?.uapi;
  }

  emitter(): InputEmitter {
    return this.layerEmitter;
  }

  runtimeEmitter(): InputEmitter {
    return this.harnessEmitter;
  }

  getViewUpdateInfo(): ViewUpdateInfo {
    return this.viewUpdateInfo;
  }

  getMapDataService(): MapDataServiceInterface | null {
    return this.mapDataService;
  }

  toJSON() {
    return { roomName: this.layer?.roomName, valid: this.valid, active: this.active };
  }

  /**
   * Joining a room can take a minute. Serializing setup and destroy keeps a late destroy from unmounting the next
   * layer.
   */
  private enqueue(run: () => Promise<void>): Promise<void> {
    const task = this.pending ? this.pending.then(run) : run();
    const settled = task
      .catch(() => {})
      .then(() => {
        if (this.pending === settled) this.pending = null;
      });
    this.pending = settled;
    return task;
  }

  private async mount({ layerClient, spaceCtx, userConfig, flagsManager }: HarnessSetup): Promise<void> {
    const application = new ApplicationContext(this.platformContext, this.halcyraClient, userConfig);
    this.mapDataService = spaceCtx.mapDataService ?? null;
    const { controller, name, assetLib, settings } = layerClient;
    const roomName = spaceCtx.roomName || name;
    const flags = flagsManager.getValues();
    const uapi = new NimbrelAPI(
      application,
      this.graphQLClient,
      this.kvs ?? new LayerRemoteStorage(this.halcyraClient, name),
      this.layerEmitter,
      spaceCtx,
      flagsManager,
      withPermissions(settings, userConfig, spaceCtx, flags),
    );
    this.layer = { controller, roomName, uapi };

    const info = this.viewUpdateInfo;
    info.name = roomName;
    info.assetLib = assetLib ?? new AssetLib();
    // Not every layer has a scene, and the previous layer's must not be rendered instead.
    info.scene = null;
    new AudioManager(this.layerEmitter);

    log.debug(`Mounting ${name} controller with flags: ${JSON.stringify(flags)}`);
    await controller.mount(uapi, info);
    const simulator = controller.simulator();
    if (simulator) registerStudioActionHandlers(simulator, []);

    this.lastUpdate = nowInSeconds();
    this.lastFixedUpdate = this.lastUpdate;
    this.valid = true;
    const { ar } = this.platformContext;
    this.view?.createScene(roomName, ar.globalCoordinateSystem(), ar.localCoordinateSystem());
    this._layerUI = null;
    this._layerUI = controller.createUi();
    this.onRequestUIUpdate?.();
  }

  private unmount({ controller, roomName, uapi }: MountedLayer): void {
    this.view?.deleteScene(roomName);
    catchAllFirewall(async () => controller.unmount(uapi), 'Failed to unmount LayerClient');
    this.layerEmitter.removeAllListeners();
    this.valid = false;
  }
}
