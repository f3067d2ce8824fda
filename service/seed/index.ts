import type { Store } from '../store/Store';

/** Fills an empty database with the people and spaces that come with the service. */
export function seed(_store: Store): void {}

/** What a person finds who has just signed up. */
export function welcome(_store: Store, _userID: string): void {}
