export type StatusBarStyle = 'default' | 'light-content' | 'dark-content';

/** The system's line above the app. */
export interface StatusBar {
  setStyle(style: StatusBarStyle): void;
}
