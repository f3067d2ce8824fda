import type { OxlView, WorldHit } from '#/platform/ar/types';
import { Emitter } from '#/platform/events/Emitter';
import {
  type ARService,
  Matrix4,
  type ScreenPoint,
  SpecialCoordinateSystems,
  type TrackingListener,
  type WorldcastResult,
} from '#/runtime';
import { ARSessionEventTypes, type ARSessionInterface } from './arSession';

/** Anchors, coordinate systems and world casts, if there is an AR session. */
export class NativeAR<Session extends ARSessionInterface = ARSessionInterface> implements ARService {
  private readonly emitter = new Emitter<{ trackingUpdated: Parameters<TrackingListener> }>();

  constructor(
    private readonly view: Pick<OxlView, 'worldcast'>,
    readonly _arSession: Session | null,
  ) {
    _arSession?.emitter.on(ARSessionEventTypes.LOCALIZED_ANCHORS_UPDATED, ({ from, to, transform }) =>
      this.emitter.emit('trackingUpdated', from, to, transform),
    );
  }

  createAnchor(): unknown {
    if (this._arSession) return this._arSession.createAnchor();
    console.warn('ARSession not hooked up to ARInterface!');
    return null;
  }

  globalCoordinateSystem(): string {
    return this._arSession?.globalCoordinateSystem() ?? SpecialCoordinateSystems.Map;
  }

  localCoordinateSystem(): string {
    return this._arSession?.localCoordinateSystem() ?? SpecialCoordinateSystems.Scene;
  }

  onTrackingUpdated(listener: TrackingListener): void {
    this.emitter.on('trackingUpdated', listener);
    // The device may localize before a layer has joined its room.
    const latest = this._arSession?.latestAnchors;
    if (latest) listener(latest.from, latest.to, latest.transform);
  }

  removeTrackingUpdated(listener: TrackingListener): void {
    this.emitter.off('trackingUpdated', listener);
  }

  worldcast(point: ScreenPoint, flags: number, callback: (results: WorldcastResult[]) => void): void {
    this.view.worldcast(point, flags, (hits) => callback(hits.map(toResult)));
  }
}

function toResult({ type, worldTransform, distance, anchor }: WorldHit): WorldcastResult {
  return {
    type,
    worldTransform: new Matrix4().fromArray(worldTransform),
    distance,
    alignment: alignmentOf(anchor),
  };
}

function alignmentOf(anchor: WorldHit['anchor']): WorldcastResult['alignment'] {
  if (anchor?.type !== 'PLANE') return 'None';
  if (anchor.props.alignment === 'horizontal') return 'Horizontal';
  return anchor.props.alignment === 'vertical' ? 'Vertical' : 'None';
}
