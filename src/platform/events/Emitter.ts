type Listener<Payload> = (payload: Payload) => void;

/** Typed event emitter. Calls listeners in registration order. */
export class Emitter<Events extends object> {
  private readonly listeners = new Map<keyof Events, readonly Listener<never>[]>();

  // Copy-on-write: a listener may add or remove others while it runs.

  on<Name extends keyof Events>(event: Name, listener: Listener<Events[Name]>): void {
    this.listeners.set(event, [...(this.listeners.get(event) ?? []), listener]);
  }

  off<Name extends keyof Events>(event: Name, listener: Listener<Events[Name]>): void {
    const rest = this.listeners.get(event)?.filter((other) => other !== listener) ?? [];
    this.listeners.set(event, rest);
  }

  emit<Name extends keyof Events>(event: Name, payload?: Events[Name]): void {
    for (const listener of this.listeners.get(event) ?? []) listener(payload as never);
  }
}
