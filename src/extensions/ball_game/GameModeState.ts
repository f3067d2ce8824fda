import { Emitter } from '#/platform/events/Emitter';

export const GameModeTypes = { QUIT: 'QUIT', EDIT: 'EDIT', PLAY: 'PLAY' } as const;
export type GameMode = keyof typeof GameModeTypes;

/** Which of the game's runtimes is running. */
export class GameModeState {
  private readonly emitter = new Emitter<{ RUNTIME_CHANGED: [mode: GameMode] }>();
  private mode: GameMode = GameModeTypes.QUIT;

  runtime(): GameMode {
    return this.mode;
  }

  setRuntime(mode: GameMode): void {
    this.mode = mode;
    this.emitter.emit('RUNTIME_CHANGED', mode);
  }

  on(listener: (mode: GameMode) => void): void {
    this.emitter.on('RUNTIME_CHANGED', listener);
  }

  remove(listener: (mode: GameMode) => void): void {
    this.emitter.off('RUNTIME_CHANGED', listener);
  }
}
