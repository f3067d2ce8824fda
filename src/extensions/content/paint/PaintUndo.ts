import type { ExtensionActionEmitter } from '#/editor/contract/ExtensionActionEmitter';
import { Emitter } from '#/platform/events/Emitter';
import type { EntityID, Scene } from '#/runtime';
import { PaintActions } from './paintActions';

type Listener = (undosLeft: number) => void;

/** The strokes that this device painted, newest last. An undo removes one from the whole room. */
export class PaintUndo {
  private readonly stack: EntityID[] = [];
  private readonly emitter = new Emitter<{ record: [undosLeft: number]; undo: [undosLeft: number] }>();

  constructor(
    private readonly scene: Scene,
    private readonly actions: ExtensionActionEmitter,
  ) {
    actions.on(PaintActions.PAINT_UNDO_THE_SPLINE, (target, _constants, _info, id) => {
      target.tryRemoveEntityByID(id);
    });
  }

  record(id: EntityID): void {
    if (!this.scene.tryGetEntityByID(id)) return;
    this.stack.push(id);
    this.emitter.emit('record', this.stack.length);
  }

  /** Skips strokes that are already gone. */
  undo(): void {
    if (this.stack.length === 0) return;
    let id = this.stack.pop();
    while (id !== undefined && !this.scene.tryGetEntityByID(id)) id = this.stack.pop();
    if (id !== undefined) this.actions.emit(PaintActions.PAINT_UNDO_THE_SPLINE, id);
    this.emitter.emit('undo', this.stack.length);
  }

  undosLeft(): number {
    return this.stack.length;
  }

  onUndo(listener: Listener): void {
    this.emitter.on('undo', listener);
  }

  onRecord(listener: Listener): void {
    this.emitter.on('record', listener);
  }

  removeUndoListener(listener: Listener): void {
    this.emitter.off('undo', listener);
  }

  removeRecordListener(listener: Listener): void {
    this.emitter.off('record', listener);
  }
}
