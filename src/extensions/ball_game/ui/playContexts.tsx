/*
 * Carries the play API and the play state's flags, scores and level to the screens. Three of the
 * providers listen to one event of the play state each, so a score change does not touch consumers
 * that read only the level. The defaults describe an idle game at level 1 with no screen showing.
 */
import { createContext, type PropsWithChildren, useLayoutEffect, useMemo, useState } from 'react';
import { Vector3 } from '#/runtime';
import { lazy } from '#/runtime/http/promises';
import { EntityCache } from '../level/EntityCache';
import type { PlayAPI } from '../play/PlayAPI';
import {
  type GameEventPayloads,
  GameEvents,
  type PlayGameState,
  type ScreenFlags,
} from '../play/PlayGameState';
import { getEmptyScene } from './gameContexts';

const getEmptyCache = lazy(() => new EntityCache(getEmptyScene()));

/**
 * Stands in when no provider is present: its actions do nothing, and the level definition returns
 * a new position vector on each call, so callers cannot alter a shared one.
 */
const IDLE_PLAY_API: PlayAPI = {
  beginGame() {},
  addScore() {},
  resetGame() {},
  setHowToPlayShowing() {},
  collectCoin() {},
  shareToDiscord() {},
  getLevelSceneDefinition: () => ({
    minSurfaceRadius: 0,
    maxSurfaceRadius: 1,
    levelHeight: 1,
    levelPosition: new Vector3(),
    ballInitialAngle: 0,
    ballScale: 1,
  }),
  // A getter, so the cache and its empty scene are not created when this module loads.
  get entityCache() {
    return getEmptyCache();
  },
};

export const PlayAPICtx = createContext({ playAPI: IDLE_PLAY_API });
export const TransitionCtx = createContext<ScreenFlags>({
  titleScreenShowing: false,
  howToPlayScreenShowing: false,
  winShowing: false,
  loseShowing: false,
});
export const ScoreCtx = createContext({ gameScore: 0, levelScore: 0 });
export const LevelCtx = createContext({ level: 1 });

type StateProps = PropsWithChildren<{ playState: PlayGameState }>;
type APIProps = PropsWithChildren<{ playAPI: PlayAPI }>;

/** Returns the event's latest payload, and `initial` before the first. */
function useGameEvent<E extends keyof GameEventPayloads>(
  playState: PlayGameState,
  event: E,
  initial: GameEventPayloads[E],
): GameEventPayloads[E] {
  // React keeps only the first initial value, although callers compute it anew in each render.
  const [payload, setPayload] = useState(initial);
  useLayoutEffect(() => {
    playState.on(event, setPayload);
    // The cleanup needs the same event and setter as the subscription.
    return () => playState.remove(event, setPayload);
  }, [playState, event]);
  return payload;
}

/** @public */
export function PlayAPICtxProvider({ playAPI, children }: APIProps) {
  return <PlayAPICtx value={useMemo(() => ({ playAPI }), [playAPI])}>{children}</PlayAPICtx>;
}

/** @public */
export function TransitionCtxProvider({ playState, children }: StateProps) {
  const flags = useGameEvent(playState, GameEvents.UI_REFRESHED, playState.screenFlags());
  // Passed on without a memo, because the flags object stays the same until the next event
  // replaces it.
  return <TransitionCtx value={flags}>{children}</TransitionCtx>;
}

/** @public */
export function ScoreCtxProvider({ playState, children }: StateProps) {
  const scores = useGameEvent(playState, GameEvents.SCORE_CHANGED, playState.scores());
  return <ScoreCtx value={scores}>{children}</ScoreCtx>;
}

/** @public */
export function LevelCtxProvider({ playState, children }: StateProps) {
  const completed = useGameEvent(
    playState,
    GameEvents.LEVEL_CHANGED,
    playState.state().totalInventory.maxLevel,
  );
  // The payload is the highest completed level, and the level shown is the one after it: 0
  // completed gives level 1, and 3 give level 4.
  return <LevelCtx value={useMemo(() => ({ level: completed + 1 }), [completed])}>{children}</LevelCtx>;
}

export function PlayCtxProviders({ playAPI, playState, children }: APIProps & StateProps) {
  return (
    <PlayAPICtxProvider playAPI={playAPI}>
      <TransitionCtxProvider playState={playState}>
        <ScoreCtxProvider playState={playState}>
          <LevelCtxProvider playState={playState}>{children}</LevelCtxProvider>
        </ScoreCtxProvider>
      </TransitionCtxProvider>
    </PlayAPICtxProvider>
  );
}
