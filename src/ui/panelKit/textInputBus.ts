import { asyncSetTimeout, UI_DEBOUNCE_TIME_MS } from './timing';

type Listener = () => void;

/**
 * Notifies panels when a text input, and so the on-screen keyboard, opens or closes. The show event is delayed longer
 * than the hide event, so the state stays open when focus moves between inputs.
 */
class TextInputBus {
  private opened = false;
  // The first listener of each event updates the state, so later listeners see the current value.
  private readonly showListeners = new Set<Listener>([() => this.set(true)]);
  private readonly hideListeners = new Set<Listener>([() => this.set(false)]);

  async emitTextInputDidShow(): Promise<void> {
    await asyncSetTimeout(UI_DEBOUNCE_TIME_MS + 4);
    for (const listener of [...this.showListeners]) listener();
  }

  async emitTextInputDidHide(): Promise<void> {
    await asyncSetTimeout(UI_DEBOUNCE_TIME_MS + 2);
    for (const listener of [...this.hideListeners]) listener();
  }

  onTextInputDidShow(listener: Listener): void {
    this.showListeners.add(listener);
  }

  onTextInputDidHide(listener: Listener): void {
    this.hideListeners.add(listener);
  }

  removeTextInputDidShow(listener: Listener): void {
    this.showListeners.delete(listener);
  }

  removeTextInputDidHide(listener: Listener): void {
    this.hideListeners.delete(listener);
  }

  isTextInputOpened(): boolean {
    return this.opened;
  }

  private set(opened: boolean): void {
    this.opened = opened;
  }
}

export const textInputBus = new TextInputBus();
