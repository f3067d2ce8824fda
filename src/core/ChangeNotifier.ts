import { Emitter } from '#/platform/events/Emitter';

/** The listeners of a store that React reads with `useSyncExternalStore`. */
export class ChangeNotifier {
  private readonly emitter = new Emitter<{ change: [] }>();

  /** Returns an unsubscribe function. Bound, so a store can expose it as its own. */
  readonly subscribe = (listener: () => void): (() => void) => this.emitter.on('change', listener);

  notify(): void {
    this.emitter.emit('change');
  }
}
