/*
 * Picks at most one screen from the flags in the transition context, which the providers around it
 * keep up to date from the play state.
 */
import { useContext } from 'react';
import type { PlayAPI } from '../play/PlayAPI';
import type { PlayGameState } from '../play/PlayGameState';
import { PlayCtxProviders, TransitionCtx } from './playContexts';
import { GameOverScreenUI, HowToPlayScreenUI, TitleScreenUI } from './screens';
import { WinTransitionUI } from './WinTransitionUI';

export interface PlayUIProps {
  playAPI: PlayAPI;
  playState: PlayGameState;
}

/** The game's screens. None shows while a level is being played. */
export function PlayUI(props: PlayUIProps) {
  return (
    <PlayCtxProviders {...props}>
      <GameUI />
    </PlayCtxProviders>
  );
}

function GameUI() {
  const { howToPlayScreenShowing, titleScreenShowing, winShowing, loseShowing } = useContext(TransitionCtx);
  // The order decides when several flags are set. The instructions come first, so they cover a
  // title or game over screen whose flag is still set.
  if (howToPlayScreenShowing) return <HowToPlayScreenUI />;
  if (titleScreenShowing) return <TitleScreenUI />;
  if (winShowing) return <WinTransitionUI />;
  return loseShowing ? <GameOverScreenUI /> : null;
}
