import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import { type DragSelectConfig, DragSelectInputProcessor } from '#/editor/gestures/DragSelectInputProcessor';
import { DragDisplacementThresholdTypes } from '#/host/manipulation/dragThresholds';
import { type Camera, HardwareInputs } from '#/runtime';

/** A drag that starts with the first movement. */
export const INSTANT_DRAG = {
  dragDisplacementThresholdType: DragDisplacementThresholdTypes.Instant,
  dragDurationThreshold: 0,
} as const;

interface Switchable {
  setEnabled(enabled: boolean): void;
}

/** Switches an extension's gesture processors together, and follows the camera even without the focus. */
export abstract class GestureContainer {
  private readonly processors: Switchable[] = [];
  private camera: Camera;

  constructor(protected readonly api: ExtensionAPI) {
    this.camera = api.initialCamera;
    api.inputEmitter.inputEmitter().on(HardwareInputs.VIEWPORT_UPDATED, (camera) => {
      this.camera = camera;
    });
  }

  /** Disabling abandons a drag in progress without an end event. */
  setEnabled(enabled: boolean): void {
    for (const processor of this.processors) processor.setEnabled(enabled);
  }

  latestCamera(): Camera {
    return this.camera;
  }

  protected add<Processor extends Switchable>(processor: Processor): Processor {
    this.processors.push(processor);
    return processor;
  }

  protected addDragSelect(config: Partial<DragSelectConfig>): DragSelectInputProcessor {
    return this.add(new DragSelectInputProcessor(this.api.inputEmitter, config));
  }
}
