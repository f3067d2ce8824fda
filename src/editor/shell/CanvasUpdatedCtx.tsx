/*
 * Shares the 3D view's size through a context and keeps it current from the input emitter's
 * events.
 */
import { createContext, type ReactNode, useLayoutEffect, useState } from 'react';
import { HardwareInputs, type InputEmitter } from '#/runtime';
import { initialCanvas } from '#/ui/panelKit/initialCanvas';
import type { Canvas } from '../contract/ExtensionAPI';

/** The size of the 3D view. */
export const CanvasUpdatedCtx = createContext<Canvas>(initialCanvas);

interface Props {
  emitter: InputEmitter;
  canvasWidth: number;
  canvasHeight: number;
  children?: ReactNode;
}

export function CanvasUpdatedCtxProvider({ emitter, canvasWidth, canvasHeight, children }: Props) {
  // The props only seed the state; later sizes come from the events.
  const [canvas, setCanvas] = useState({ width: canvasWidth, height: canvasHeight });
  useLayoutEffect(() => {
    // Returning the current object for an unchanged size lets React skip rendering the consumers.
    const update = ({ width, height }: Canvas) =>
      setCanvas((current) =>
        current.width === width && current.height === height ? current : { width, height },
      );
    emitter.on(HardwareInputs.CANVAS_UPDATED, update);
    // Removal needs the same function that was registered.
    return () => emitter.remove(HardwareInputs.CANVAS_UPDATED, update);
  }, [emitter]);
  return <CanvasUpdatedCtx value={canvas}>{children}</CanvasUpdatedCtx>;
}
