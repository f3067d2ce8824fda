import type { ExtensionActionEmitter } from '#/editor/contract/ExtensionActionEmitter';
import type { EntityID, Scene } from '#/runtime';
import { PaintActions } from './paintActions';

type Listener = (undosLeft: number) => void;

/** The strokes that this device painted, newest last. An undo removes one from the whole room. */
export class PaintUndo {
  private readonly stack: EntityID[] = [];
  private readonly recordListeners = new Set<Listener>();
  private readonly undoListeners = new Set<Listener>();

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
    for (const listener of this.recordListeners) listener(this.stack.length);
  }

  /** Skips strokes that are already gone. */
  undo(): void {
    if (this.stack.length === 0) return;
    let id = this.stack.pop();
    while (id !== undefined && !this.scene.tryGetEntityByID(id)) id = this.stack.pop();
    if (id !== undefined) this.actions.emit(PaintActions.PAINT_UNDO_THE_SPLINE, id);
    for (const listener of this.undoListeners) listener(this.stack.length);
  }

  undosLeft(): number {
    return this.stack.length;
  }

  onUndo(listener: Listener): void {
    this.undoListeners.add(listener);
  }

  onRecord(listener: Listener): void {
    this.recordListeners.add(listener);
  }

  removeUndoListener(listener: Listener): void {
    this.undoListeners.delete(listener);
  }

  removeRecordListener(listener: Listener): void {
    this.recordListeners.delete(listener);
  }
}
