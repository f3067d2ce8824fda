import {
  ARSessionEventTypes,
  type ARSessionInterface,
  type LocalizedAnchors,
} from '#/host/platform/arSession';
import { awaitLoad, FinalFailure, isFinalFailure } from '#/loading/keepLoading';
import { visitPlace } from '#/platform/ar';
import type { OxlView } from '#/platform/ar/types';
import { Emitter } from '#/platform/events/Emitter';
import { uuid } from '#/platform/uuid';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('ARSession');

/** The prefix of an anchor that names a capture. Its map is looked up when tracking is requested. */
const CAPTURE_PREFIX = 'session_';
const GLOBAL_SYSTEM = 'MAP';
/** The device tracks its own movement well enough to bridge a shorter loss of the map. */
const LOST_AFTER_MS = 5000;
/** The attachment that holds a map's mesh. */
const MESH_ATTACHMENT = 'lod-gltf-comp-0';

interface TrackingRequest {
  anchor: string;
  /** The AR module's handle, once tracking has started. */
  session?: string;
  isLocalized: boolean;
  lossTimer?: ReturnType<typeof setTimeout> | undefined;
}

export interface TrackingOptions {
  /** Searches the whole map instead of near the last position. */
  useFaiss: boolean;
}

export type TrackingModule = Pick<
  OxlView,
  'openTarsenTrackingSession' | 'closeTarsenSession' | 'onTrackingResultUpdated'
>;

/** Tracks the device against maps. The app has one instance. */
export class ARSession implements ARSessionInterface {
  readonly emitter = new Emitter<{ [ARSessionEventTypes.LOCALIZED_ANCHORS_UPDATED]: [LocalizedAnchors] }>();
  /** Must be unique among the devices in a shared scene. */
  private readonly localSystem = `SCENE_${uuid.random()}`;
  private readonly requests = new Map<number, TrackingRequest>();
  private lastHandle = 0;
  latestAnchors: LocalizedAnchors | undefined;

  constructor(
    private readonly view: TrackingModule,
    readonly halcyraClient: Pick<HalcyraClient, 'before' | 'getMap' | 'getExploreAttachments'>,
  ) {
    view.onTrackingResultUpdated(({ sessionHandle, localized, transform }) => {
      const request = [...this.requests.values()].find(({ session }) => session === sessionHandle);
      if (!request) return;
      if (!localized) {
        request.lossTimer ??= setTimeout(() => this.reportLoss(request), LOST_AFTER_MS);
        return;
      }
      clearTimeout(request.lossTimer);
      request.lossTimer = undefined;
      request.isLocalized = true;
      this.emitLocalization(transform).catch((error) =>
        log.error('Could not report the localization', error),
      );
    });
  }

  createAnchor(): string {
    return uuid.random();
  }

  globalCoordinateSystem(): string {
    return GLOBAL_SYSTEM;
  }

  localCoordinateSystem(): string {
    return this.localSystem;
  }

  /**
   * Starts tracking against an anchor's map. Resolves to false on failure. `onHandle` receives the request's handle
   * synchronously.
   */
  async requestTrackingToAnchor(
    anchor: string,
    { useFaiss }: TrackingOptions,
    onHandle: (handle: number) => void,
    anchorID?: string,
  ): Promise<boolean> {
    const handle = ++this.lastHandle;
    const request: TrackingRequest = { anchor, isLocalized: false };
    this.requests.set(handle, request);
    onHandle(handle);
    const isOpen = () => this.requests.has(handle);
    const repeat = <T>(load: () => Promise<T>) =>
      awaitLoad(load, (error) => isFinalFailure(error) || !isOpen());
    try {
      const map = await repeat(() => this.findMap(anchor));
      await visitPlace(async () => {
        const files = await repeat(() => this.halcyraClient.getExploreAttachments(map));
        return isOpen() ? files[MESH_ATTACHMENT] : undefined;
      });
      if (!isOpen()) return false;
      request.session = await this.view.openTarsenTrackingSession(map, anchorID, useFaiss);
      if (isOpen()) return true;
      await this.view.closeTarsenSession(request.session);
    } catch (error) {
      log.warn(`Cannot track ${anchor}`, error);
      this.requests.delete(handle);
    }
    return false;
  }

  rescindTrackingRequest(handle: number): void {
    const session = this.requests.get(handle)?.session;
    this.requests.delete(handle);
    this.latestAnchors = undefined;
    if (session === undefined) return;
    this.view.closeTarsenSession(session).catch((error) => log.warn('Tracking did not end', error));
  }

  anchorIsLocalized(anchor: string): boolean {
    return [...this.requests.values()].some((request) => request.anchor === anchor && request.isLocalized);
  }

  private async findMap(anchor: string): Promise<string> {
    if (!anchor.startsWith(CAPTURE_PREFIX)) return anchor;
    const map = await this.halcyraClient.getMap(anchor.slice(CAPTURE_PREFIX.length));
    if (!map) throw new FinalFailure('This capture has no map yet');
    return map.mapID;
  }

  private reportLoss(request: TrackingRequest): void {
    request.isLocalized = false;
    // What is placed stays where it was last seen.
    if (this.latestAnchors)
      this.emitter.emit(ARSessionEventTypes.LOCALIZED_ANCHORS_UPDATED, this.latestAnchors);
  }

  private async emitLocalization(matrix: ArrayLike<number>): Promise<void> {
    // Imported lazily to keep three.js off the start-up path; it is loaded by the time tracking runs.
    const { Matrix4, Transform } = await import('#/runtime');
    const transform = Transform.fromMatrix(new Matrix4().fromArray(matrix));
    this.latestAnchors = { from: GLOBAL_SYSTEM, to: this.localSystem, transform };
    this.emitter.emit(ARSessionEventTypes.LOCALIZED_ANCHORS_UPDATED, this.latestAnchors);
  }
}
