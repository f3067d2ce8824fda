export type AppState = 'active' | 'inactive' | 'background';

export interface AppStates {
  current(): AppState;
  /** Calls the listener at each change; the result ends it. */
  onChange(listener: (state: AppState) => void): () => void;
}
