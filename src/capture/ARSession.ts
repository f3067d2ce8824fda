import {
  ARSessionEventTypes,
  type ARSessionInterface,
  type LocalizedAnchors,
} from '#/host/platform/arSession';
import { visitPlace } from '#/platform/ar';
import type { OxlView } from '#/platform/ar/types';
import { Emitter } from '#/platform/events/Emitter';
import { uuid } from '#/platform/uuid';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('ARSession');

/** Stands before the id of a capture: its map is looked up when somebody wants to be found in it. */
const CAPTURE = 'session_';
const GLOBAL = 'MAP';
/** The file of a map that shows its place. */
const MESH = 'lod-gltf-comp-0';

interface TrackingRequest {
  anchor: string;
  /** Of the AR module, once it looks for the anchor. */
  session?: string;
  isLocalized: boolean;
}

export interface TrackingOptions {
  /** Looks through the whole map at once instead of near the last position. */
  useFaiss: boolean;
}

export type TrackingModule = Pick<
  OxlView,
  'openTarsenTrackingSession' | 'closeTarsenSession' | 'onTrackingResultUpdated'
>;

/** Where this device is in the maps of places. There is one for the whole run. */
export class ARSession implements ARSessionInterface {
  readonly emitter = new Emitter<{ [ARSessionEventTypes.LOCALIZED_ANCHORS_UPDATED]: LocalizedAnchors }>();
  /** Nobody else in a shared scene may have the same. */
  private readonly localSystem = `SCENE_${uuid.random()}`;
  private readonly requests = new Map<number, TrackingRequest>();
  private lastHandle = 0;

  constructor(
    private readonly view: TrackingModule,
    readonly halcyraClient: Pick<HalcyraClient, 'before' | 'getMap' | 'getExploreAttachments'>,
  ) {
    view.onTrackingResultUpdated(({ sessionHandle, localized, transform }) => {
      const request = [...this.requests.values()].find(({ session }) => session === sessionHandle);
      if (!request) return;
      request.isLocalized = localized;
      if (localized) this.tellPlace(transform).catch((error) => log.error('Could not tell the place', error));
    });
  }

  createAnchor(): string {
    return uuid.random();
  }

  globalCoordinateSystem(): string {
    return GLOBAL;
  }

  localCoordinateSystem(): string {
    return this.localSystem;
  }

  /**
   * Starts to look for an anchor's map around the device; false when it cannot. `onHandle` receives the request's
   * handle before this call returns.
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
    try {
      const map = await this.findMap(anchor);
      await visitPlace(async () => (await this.halcyraClient.getExploreAttachments(map))[MESH]);
      if (!this.requests.has(handle)) return false;
      request.session = await this.view.openTarsenTrackingSession(map, anchorID, useFaiss);
      if (this.requests.has(handle)) return true;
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
    if (session === undefined) return;
    this.view.closeTarsenSession(session).catch((error) => log.warn('Tracking did not end', error));
  }

  anchorIsLocalized(anchor: string): boolean {
    return [...this.requests.values()].some((request) => request.anchor === anchor && request.isLocalized);
  }

  private async findMap(anchor: string): Promise<string> {
    if (!anchor.startsWith(CAPTURE)) return anchor;
    const map = await this.halcyraClient.getMap(anchor.slice(CAPTURE.length));
    if (!map) throw new Error('This capture has no map yet');
    return map.mapID;
  }

  private async tellPlace(matrix: ArrayLike<number>): Promise<void> {
    // Whoever tracks has the 3D code loaded; the first screen of the app must do without.
    const { Matrix4, Transform } = await import('#/runtime');
    const transform = Transform.fromMatrix(new Matrix4().fromArray(matrix));
    this.emitter.emit(ARSessionEventTypes.LOCALIZED_ANCHORS_UPDATED, {
      from: GLOBAL,
      to: this.localSystem,
      transform,
    });
  }
}
