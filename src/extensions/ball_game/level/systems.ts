/*
 * Advances the moving parts of a level by one time step. Each function visits the entities that
 * have one kind of component and changes their transforms in place, or returns them to the pool
 * once their time is up. Rates are multiplied by `dt`, and what must last between steps lives in
 * the components.
 */
import { AxisEnum, lookAt, rotateBy, rotateSpherical } from '#/host/manipulation/rotations';
import { Vector3 } from '#/runtime';
import {
  KillComponent,
  PhysicsComponent,
  RotatableComponent,
  ShakeableComponent,
  SpinnableComponent,
} from '../components';
import { GameConstants } from '../GameConstants';
import { gameLog } from '../gameLog';
import type { GameLevel } from './GameLevel';

/**
 * Scratch vector, overwritten for each spinning entity, so it must not be kept.
 */
const center = new Vector3();

export function updatePhysics({ scene, verticalScale }: GameLevel, dt: number): void {
  scene.forEachWithComponent(PhysicsComponent, (entity, physics) => {
    const state = physics.getMutableState();
    const accelerated = state.velocity + GameConstants.GRAVITY * dt * state.gravityFactor;
    // Gravity is negative, so the maximum limits the fall: -3 with a terminal velocity of -2
    // becomes -2.
    state.velocity = Math.max(accelerated, state.terminalVelocity);
    // The new velocity moves the entity in the same step. `verticalScale` applies to the position
    // only, so velocity and gravity share one unscaled unit.
    if (dt) entity.transform().getMutableState().transform.position.y += state.velocity * dt * verticalScale;
  });
}

export function updateSpin({ scene, rootTransform }: GameLevel, dt: number): void {
  scene.forEachWithComponent(SpinnableComponent, (entity, spinnable) => {
    const angle = spinnable.state().speed * dt;
    if (angle === 0) return;
    const { transform, parent } = entity.transform().getMutableState();
    if (parent !== null) gameLog.error('spinnable only works if no parent exists');
    // Taking the entity's own height keeps its orbit level and lets it face the axis without
    // tilting.
    center.copy(rootTransform.position).setY(transform.position.y);
    // `rotateSpherical` turns clockwise seen from above, against a positive rotation about the up axis.
    rotateSpherical(-angle, 0, center, transform.position);
    lookAt(transform.position, center, transform.quaternion);
  });
}

export function updateShake({ scene }: GameLevel, dt: number): void {
  scene.forEachWithComponent(ShakeableComponent, (entity, shakeable) => {
    const { amount, frequency, style } = shakeable.state();
    if (amount.lengthSq() === 0) return;
    // The frequency is in cycles per second: at 2, the wave first peaks after 0.125 seconds.
    const wave = Math.sin(scene.time() * frequency * 2 * Math.PI);
    const { position } = entity.transform().getMutableState().transform;
    if (style === 'absolute') position.copy(amount).multiplyScalar(wave);
    else position.addScaledVector(amount, wave * dt);
  });
}

export function updateRotation({ scene }: GameLevel, dt: number): void {
  // A halted game must change no transform, so that the view stops rendering.
  if (dt === 0) return;
  scene.forEachWithComponent(RotatableComponent, (entity, rotatable) => {
    const { x, y, z } = rotatable.state().amount;
    if (x === 0 && y === 0 && z === 0) return;
    const { quaternion } = entity.transform().getMutableState().transform;
    // Rotations do not commute, so the order of the axes matters when more than one is set.
    if (x !== 0) rotateBy(AxisEnum.right, x * dt, quaternion);
    if (y !== 0) rotateBy(AxisEnum.up, y * dt, quaternion);
    if (z !== 0) rotateBy(AxisEnum.forward, z * dt, quaternion);
  });
}

export function updateRemoval({ scene, playAPI }: GameLevel, dt: number): void {
  scene.forEachWithComponent(KillComponent, (entity, kill) => {
    const state = kill.getMutableState();
    state.timeUntilRemoval -= dt;
    if (state.timeUntilRemoval > 0) return;
    playAPI.entityCache.addEntityAndChildrenToCache(entity);
    // A component left on the pooled entity would still be expired, and the next step would pool
    // the entity again, even after a reuse.
    entity.tryDetach(KillComponent);
  });
}
