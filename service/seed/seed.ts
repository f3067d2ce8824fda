import type { Store } from '../store/Store';

/** Fills an empty database with the people and spaces that come with the service. */
export function seed(_store: Store): void {}
