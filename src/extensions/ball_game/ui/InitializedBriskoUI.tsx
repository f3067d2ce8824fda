/*
 * Supplies the config, the scene, the frame updates and the game mode as contexts, then shows the
 * interface of the current mode. The mode comes from the context and not from a prop, so a change
 * of mode re-renders the part below the providers.
 */
import { useContext } from 'react';
import type { Subscribable } from '#/editor/gestures/ListenerManager';
import type { Scene } from '#/runtime';
import { type GameModeState, GameModeTypes } from '../GameModeState';
import type { GameConfig } from '../service/gameConfig';
import { EditUI, type EditUIProps } from './EditUI';
import {
  GameConfigCtxProvider,
  GameModeStateCtx,
  GameModeStateCtxProvider,
  SceneCtxProvider,
  UIUpdateCtxProvider,
} from './gameContexts';
import { PlayUI, type PlayUIProps } from './PlayUI';

type RuntimeProps = PlayUIProps & EditUIProps;

interface Props extends RuntimeProps {
  modeState: GameModeState;
  inputEmitter: Subscribable;
  scene: Scene;
  config: GameConfig;
}

export function InitializedBriskoUI({ modeState, inputEmitter, scene, config, ...runtime }: Props) {
  return (
    <GameConfigCtxProvider config={config}>
      <SceneCtxProvider scene={scene}>
        <UIUpdateCtxProvider emitter={inputEmitter}>
          <GameModeStateCtxProvider state={modeState}>
            <InitializedRuntimeUI {...runtime} />
          </GameModeStateCtxProvider>
        </UIUpdateCtxProvider>
      </SceneCtxProvider>
    </GameConfigCtxProvider>
  );
}

/**
 * Must be rendered inside the mode provider, because the context's default mode is QUIT, which
 * shows nothing. The rest object carries what PlayUI needs.
 */
function InitializedRuntimeUI({ editAPI, onEdit, ...play }: RuntimeProps) {
  const { runtime } = useContext(GameModeStateCtx);
  // Changing the mode unmounts the other interface, which drops its local state and its
  // subscriptions.
  if (runtime === GameModeTypes.PLAY) return <PlayUI {...play} />;
  return runtime === GameModeTypes.EDIT ? <EditUI editAPI={editAPI} onEdit={onEdit} /> : null;
}
