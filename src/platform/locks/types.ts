/** Exclusive locks, for what one part of the app must not touch while another works on it. */
export interface Locks {
  /** Waits until the lock is free. Resolves to a function that releases it. */
  acquire(name: string): Promise<() => void>;
  isHeld(name: string): Promise<boolean>;
}
