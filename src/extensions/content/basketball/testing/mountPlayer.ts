import { createLookAtCamera } from '#/editor/testing/gestures';
import { type ComposerOptions, mountComposer } from '#/editor/testing/mountComposer';
import { MockSpaceInterface } from '#/host/mocks/MockSpaceInterface';
import { createMockPointerUpArgs } from '#/host/mocks/pointerArgs';
import { HardwareInputs, Matrix4, NativeEventInputs, Vector3, ViewModes } from '#/runtime';
import { installExtensions } from '../../../installExtensions';
import type { BasketballExtension } from '../BasketballExtension';

/** Where the device finds the floor, in its own coordinate system. */
const FLOOR_HIT = { type: 16, worldTransform: new Matrix4(), distance: 2, alignment: 'Horizontal' } as const;

/** From `aim`'s position, a shot at this pitch falls through a hoop on the floor. */
export const SCORING_PITCH = -18.5;

/** Mounts the editor of one device in AR and opens the game. `offset` moves the device's origin along the map's X axis. */
export async function mountPlayer(name: string, offset = 0, options: ComposerOptions = {}) {
  installExtensions();
  const editor = await mountComposer({
    flags: { useQuorvel: true, editorExtensions: 'basketball' },
    settings: { canEdit: true, editMode: true },
    space: new MockSpaceInterface({ roomName: 'court' }),
    viewMode: ViewModes.AR,
    ar: { localCoordinateSystem: () => name, worldcast: (_point, _flags, callback) => callback([FLOOR_HIT]) },
    ...options,
  });
  const { scene, manager, emit } = editor;
  scene
    .tryGetEntityByID(scene.getEntityIDForCoordinateSystem(name))
    ?.transform()
    .setPosition(new Vector3(offset, 0, 0));
  const game = manager.loadedExtensions().get('basketball')?.extension as BasketballExtension;
  manager.setFocus('basketball');
  game.setUsername(name);

  /** Stands 2 m in front of a point on the map's X axis and looks along -Z, `pitch` degrees up. */
  function aim(pitch: number, mapX = 0): void {
    const x = mapX - offset;
    const rise = Math.tan((pitch * Math.PI) / 180);
    emit(HardwareInputs.VIEWPORT_UPDATED, createLookAtCamera([x, 1.6, 2], [x, 1.6 + rise, 1]));
  }

  /** Presses "Place Hoop" and aims at the device's origin. */
  function beginPlacing(): void {
    game.placeHoopIfAble();
    aim(-40, offset);
    editor.step();
  }

  const tap = () => emit(NativeEventInputs.POINTER_UP, createMockPointerUpArgs());
  return { ...editor, game, aim, beginPlacing, tap };
}
