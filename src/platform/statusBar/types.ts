export type StatusBarStyle = 'default' | 'light-content' | 'dark-content';

/** The system status bar. */
export interface StatusBar {
  setStyle(style: StatusBarStyle): void;
}
