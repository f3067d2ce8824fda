import { DragSelectInputProcessor } from '#/editor/gestures/DragSelectInputProcessor';
import type { Subscribable } from '#/editor/gestures/ListenerManager';
import { MouseCodes } from '#/runtime';
import { KillableSurfaceComponent } from '../components';
import { GameConstants } from '../GameConstants';
import { getCurrentLevel } from '../gameGlobals';
import type { GameLevel, InputProcessors } from '../level/GameLevel';
import { maybeSetFinishSurface } from './endOfLevel';
import { attemptToLaunchBall, handleBallLaunchPowerChanged, killTargetedSurfaces } from './launching';
import { addScore } from './scoring';
import { attemptToStickBallToSticky, markVisited } from './sticking';

/** The game's two gestures: pull down and release to launch, press in flight to stick. */
export function makeInputProcessors(inputEmitter: Subscribable): InputProcessors {
  const dragSelect = new DragSelectInputProcessor(inputEmitter, {
    mouseButton: MouseCodes.PRIMARY,
    touchCount: 1,
  });
  const input = { dragSelect, timeLeftUntilBallCanStick: 0, firstDragY: 0 };

  dragSelect.onInitialPointerDown(() => {
    if (!getCurrentLevel().ballHasPhysics() || input.timeLeftUntilBallCanStick > 0) return;
    const surface = attemptToStickBallToSticky();
    if (!surface) return;
    maybeSetFinishSurface(surface);
    addScore(surface);
  });
  dragSelect.onPointerDrag(({ y }) => {
    if (dragSelect.isFirstDrag()) input.firstDragY = y;
    if (!getCurrentLevel().ballHasPhysics()) handleBallLaunchPowerChanged(Math.max(input.firstDragY - y, 0));
  });
  dragSelect.onPointerDragEnd(() => {
    if (!attemptToLaunchBall()) return;
    input.timeLeftUntilBallCanStick = 0;
    killTargetedSurfaces();
  });
  dragSelect.onPointerSelect(() => {
    if (!GameConstants.ALLOW_AUTO_SKIP_LEVEL) return;
    getCurrentLevel().entitiesWith(KillableSurfaceComponent).forEach(markVisited);
  });
  return input;
}

export function enableInputProcessors(level: GameLevel): void {
  level.input.dragSelect.setEnabled(true);
}

export function disableInputProcessors(level: GameLevel): void {
  level.input.dragSelect.setEnabled(false);
}

export function updateInputProcessors(dt: number): void {
  const level = getCurrentLevel();
  if (!level.input.dragSelect.isDragging() && level.ballHasPhysics())
    level.input.timeLeftUntilBallCanStick -= dt;
}
