import type { Vector3 } from 'three';
import { InputEmitter } from '../../input/InputEmitter';
import type { Entity } from '../../scene/Entity';
import { Transform } from '../../scene/Transform';
import type { TrackingListener } from '../../space/PlatformContext';
import { SpecialEntityManager } from '../../space/SpecialEntityManager';
import { isVisitor } from '../roomMembers';
import type { Participant } from './Participant';

export interface ArSession {
  /** The device's coordinate system, unless it has been removed. */
  system(): Entity | null;
  /** Moves the coordinate system, like a device that has localized itself again. */
  track(position: Vector3): void;
}

/** Gives a device the entities of an AR session with the given name. */
export function startArSession({ scene, simulator, transport }: Participant, name: string): ArSession {
  const listeners: TrackingListener[] = [];
  const ar = {
    globalCoordinateSystem: () => 'MAP',
    localCoordinateSystem: () => name,
    onTrackingUpdated: (listener: TrackingListener) => listeners.push(listener),
  };
  const others = new Set(transport.members()?.keys());
  others.delete(simulator.myActorNumber());
  const api = { ar, inputEmitter: new InputEmitter() } as never;
  // Like the editor.
  if (isVisitor(transport)) new SpecialEntityManager().mount(api, scene);
  else new SpecialEntityManager().mount(api, scene, simulator, others);
  return {
    system: () => scene.tryGetEntityByID(scene.getEntityIDForCoordinateSystem(name)),
    track(position) {
      const pose = Transform.fromPosition(position.clone().negate());
      for (const listener of listeners) listener('MAP', name, pose);
    },
  };
}
