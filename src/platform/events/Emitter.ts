type Listener<Args extends unknown[]> = (...args: Args) => void;

/** Maps the name of each event to the arguments of its listeners. */
type EventMap<Events> = { [Name in keyof Events]: unknown[] };

const NONE: readonly Listener<never>[] = [];

/**
 * Typed event emitter. Calls listeners in registration order. A listener may add or remove others while it runs:
 * removed ones are no longer called, added ones from the next `emit` on. An error ends the call and reaches the caller.
 */
export class Emitter<Events extends EventMap<Events>> {
  private readonly listeners = new Map<PropertyKey, readonly Listener<never>[]>();

  /** Returns an unsubscribe function. */
  on<Name extends keyof Events>(event: Name, listener: Listener<Events[Name]>): () => void {
    // Copy-on-write, so that an `emit` in progress keeps its own array.
    this.listeners.set(event, [...(this.listeners.get(event) ?? NONE), listener]);
    return () => this.off(event, listener);
  }

  off<Name extends keyof Events>(event: Name, listener: Listener<Events[Name]>): void {
    const rest = (this.listeners.get(event) ?? NONE).filter((other) => other !== listener);
    this.listeners.set(event, rest);
  }

  /** Removes all listeners of all events. */
  clear(): void {
    this.listeners.clear();
  }

  emit<Name extends keyof Events>(event: Name, ...args: Events[Name]): void {
    const listeners = this.listeners.get(event) ?? NONE;
    for (const listener of listeners) {
      const current = this.listeners.get(event);
      if (current === listeners || current?.includes(listener)) listener(...(args as never));
    }
  }
}
