export interface Haptics {
  /** A short tap that a user feels. Does nothing where the device cannot. */
  impact(strength: 'light' | 'medium' | 'heavy'): void;
}
