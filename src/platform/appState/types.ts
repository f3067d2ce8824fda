export type AppState = 'active' | 'inactive' | 'background';

export interface AppStates {
  current(): AppState;
  /** Subscribes to state changes. Returns an unsubscribe function. */
  onChange(listener: (state: AppState) => void): () => void;
}
