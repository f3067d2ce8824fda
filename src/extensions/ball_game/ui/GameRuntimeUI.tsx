/*
 * Renders the current game runtime, or a message in its place. The props supply only the starting
 * state, and from then on the emitter's two events replace it.
 */
import { type ReactNode, useLayoutEffect, useState } from 'react';
import type { Emitter } from '#/platform/events/Emitter';
import { Coachmark } from '#/ui/panelKit/Coachmark';

interface Runtime {
  render(): ReactNode;
}

/**
 * Each payload is a single argument, so React's state setters can serve directly as listeners.
 */
export interface GameRuntimeEvents {
  setInitialized: [isInitialized: boolean];
  setRuntime: [runtime: Runtime];
}

interface Props {
  emitter: Emitter<GameRuntimeEvents>;
  initialized: boolean;
  runtime: Runtime | null;
}

/** Shows the game, or why there is none. */
export function GameRuntimeUI({ emitter, ...initial }: Props) {
  const [initialized, setInitialized] = useState(initial.initialized);
  const [runtime, setRuntime] = useState(initial.runtime);
  useLayoutEffect(() => {
    emitter.on('setInitialized', setInitialized);
    emitter.on('setRuntime', setRuntime);
    // Removes the same setter functions that were added, when the component unmounts or the
    // emitter changes.
    return () => {
      emitter.off('setInitialized', setInitialized);
      emitter.off('setRuntime', setRuntime);
    };
  }, [emitter]);
  // A runtime wins whatever the initialized flag says. The error header therefore means that
  // initialization ended and no runtime is there.
  if (runtime) return runtime.render();
  return <Coachmark header={initialized ? 'Something went wrong' : 'Loading Game...'} />;
}
