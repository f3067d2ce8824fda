import type { Camera } from '#/runtime';
import type { PressReleaseEvent } from '#/ui/panelKit/pressEvents';
import type { ExtensionBase } from '../contract/ExtensionBase';

export const DragEndTypes = {
  /** Released outside the button. */
  Confirmed: 'Confirmed',
  /** Left the button, returned and was released over it; or the touch was interrupted. */
  Canceled: 'Canceled',
  /** A tap on the button. */
  Ignored: 'Ignored',
} as const;
export type DragEndType = keyof typeof DragEndTypes;

export interface DragFromUICallbacks {
  /** The button was pressed. */
  onDragMaybe?: () => void;
  onDragBegin?: (isMouse: boolean) => void;
  /** Precedes `onDragMove` for every move after the one that began the drag. */
  onDragContinue?: () => void;
  /** In normalized screen coordinates. */
  onDragMove?: (x: number, y: number, camera: Camera) => void;
  onDragEnd?: (type: DragEndType) => void;
}

/** Turns the press callbacks of one panel button into a drag from that button into the 3D view. */
export class DragFromUIController {
  private isPressed = false;
  private isDragging = false;
  private pressOuts = 0;

  constructor(
    private readonly extension: Pick<ExtensionBase, 'canvas' | 'camera'>,
    private readonly callbacks: DragFromUICallbacks = {},
  ) {}

  /** Returns the props to spread on a kit button. */
  getOnPressProps() {
    return this.pressProps;
  }

  /** Returns the callbacks, which may be replaced at any time. */
  config(): DragFromUICallbacks {
    return this.callbacks;
  }

  pressOutCount(): number {
    return this.pressOuts;
  }

  private readonly pressProps = {
    onPressIn: (): void => {
      if (!this.isPressed) this.callbacks.onDragMaybe?.();
      this.isPressed = true;
    },
    onPressOut: (): void => {
      this.pressOuts++;
    },
    onPressMove: (event: PressReleaseEvent & { nativeEvent?: { type?: string } }): void => {
      if (this.pressOuts === 0) return;
      if (this.isDragging) this.callbacks.onDragContinue?.();
      else {
        this.isDragging = true;
        this.callbacks.onDragBegin?.(event.nativeEvent?.type === 'mousemove');
      }
      const { canvas, camera } = this.extension;
      this.callbacks.onDragMove?.(
        event.getNormalizedX(canvas.width),
        event.getNormalizedY(canvas.height),
        camera,
      );
    },
    onPress: (): void => {
      // Lifting over the button is itself a press-out. Activation by keyboard has none and counts as a tap.
      this.callbacks.onDragEnd?.(this.pressOuts > 1 ? DragEndTypes.Canceled : DragEndTypes.Ignored);
      this.isPressed = false;
    },
    onPressRelease: (): void => this.finish(DragEndTypes.Confirmed),
    onPressCancel: (): void => this.finish(DragEndTypes.Canceled),
  };

  private finish(type: DragEndType): void {
    if (this.isPressed) this.callbacks.onDragEnd?.(type);
    this.isPressed = false;
    this.isDragging = false;
    this.pressOuts = 0;
  }
}
