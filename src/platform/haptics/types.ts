export interface Haptics {
  /** Plays impact feedback. No-op on unsupported devices. */
  impact(strength: 'light' | 'medium' | 'heavy'): void;
}
