import { Emitter } from '#/platform/events/Emitter';

/** Observable state for the debug overlay. Emits "UPDATE" on every change. */
export class Tracker<State extends object> {
  readonly emitter = new Emitter<{ UPDATE: [] }>();

  constructor(private state: State) {}

  getState = (): State => this.state;

  setState(change: Partial<State>): void {
    this.state = { ...this.state, ...change };
    this.emitter.emit('UPDATE');
  }
}
