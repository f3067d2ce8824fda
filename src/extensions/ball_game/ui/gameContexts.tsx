/*
 * Holds the contexts that the play and edit interfaces share: config, scene, frame updates and
 * game mode. The defaults let a component render without providers. The providers memoize their
 * values, so consumers re-render when the content changes and not whenever a provider renders.
 * Frame updates are passed as a subscription, because a context value that changed with each frame
 * would re-render its consumers each time.
 */
import { createContext, type PropsWithChildren, useContext, useLayoutEffect, useMemo, useState } from 'react';
import type { Subscribable } from '#/editor/gestures/ListenerManager';
import { LifecycleInputs, type LifecyclePayload, Scene } from '#/runtime';
import { lazy } from '#/runtime/http/promises';
import { useStableCallback } from '#/ui/useStableCallback';
import { type GameMode, type GameModeState, GameModeTypes } from '../GameModeState';
import { gameLog } from '../gameLog';
import { defaultConfig, type GameConfig } from '../service/gameConfig';

export const GameConfigCtx = createContext({ config: defaultConfig });

export function GameConfigCtxProvider({ config, children }: PropsWithChildren<{ config: GameConfig }>) {
  return <GameConfigCtx value={useMemo(() => ({ config }), [config])}>{children}</GameConfigCtx>;
}

/** The scene of contexts that have no provider. */
export const getEmptyScene = lazy(() => new Scene());

/**
 * The getter puts off creating the empty scene until a consumer without a provider reads it.
 */
export const SceneCtx = createContext<{ readonly scene: Scene }>({
  get scene() {
    return getEmptyScene();
  },
});

export function SceneCtxProvider({ scene, children }: PropsWithChildren<{ scene: Scene }>) {
  return <SceneCtx value={useMemo(() => ({ scene }), [scene])}>{children}</SceneCtx>;
}

export type UIUpdateListener = (update: LifecyclePayload) => void;

/** `on` subscribes to the frames' UI updates, and returns an unsubscribe function. @public */
export const UIUpdateCtx = createContext<{ on(listener: UIUpdateListener): () => void }>({
  on() {
    gameLog.warn('no UIUpdateCtx provided');
    // Callers return this from an effect, so it must be a function even when nothing was
    // subscribed.
    return () => {};
  },
});

export function UIUpdateCtxProvider({ emitter, children }: PropsWithChildren<{ emitter: Subscribable }>) {
  // A new emitter yields a new "on", which makes the effects in useUIUpdate leave the old emitter
  // and subscribe to the new one.
  const value = useMemo(
    () => ({
      on(listener: UIUpdateListener) {
        emitter.on(LifecycleInputs.UI_UPDATE, listener);
        return () => emitter.remove(LifecycleInputs.UI_UPDATE, listener);
      },
    }),
    [emitter],
  );
  return <UIUpdateCtx value={value}>{children}</UIUpdateCtx>;
}

/** Calls the listener once a frame while the component is mounted. */
export function useUIUpdate(listener: UIUpdateListener): void {
  const { on } = useContext(UIUpdateCtx);
  // Callers pass inline functions, which are new in each render. Subscribing those directly would
  // resubscribe after each render.
  const onUpdate = useStableCallback(listener);
  useLayoutEffect(() => on(onUpdate), [on, onUpdate]);
}

export const GameModeStateCtx = createContext<{ runtime: GameMode }>({ runtime: GameModeTypes.QUIT });

export function GameModeStateCtxProvider({ state, children }: PropsWithChildren<{ state: GameModeState }>) {
  // Only the first render uses this value; later modes arrive through the subscription.
  const [runtime, setRuntime] = useState(state.runtime());
  useLayoutEffect(() => {
    state.on(setRuntime);
    return () => state.remove(setRuntime);
  }, [state]);
  return <GameModeStateCtx value={useMemo(() => ({ runtime }), [runtime])}>{children}</GameModeStateCtx>;
}
