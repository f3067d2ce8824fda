import { asyncSetTimeout, UI_DEBOUNCE_TIME_MS } from './timing';

type Listener = () => void;

/**
 * Notifies panels when a text input, and so the on-screen keyboard, opens or closes. The show event is delayed longer
 * than the hide event, so the state stays open when focus moves between inputs.
 */
class TextInputBus {
  private opened = false;
  // The first listener of each event updates the state, so later listeners see the current value.
  private readonly shown = new Set<Listener>([() => this.set(true)]);
  private readonly hidden = new Set<Listener>([() => this.set(false)]);

  async emitTextInputDidShow(): Promise<void> {
    await asyncSetTimeout(UI_DEBOUNCE_TIME_MS + 4);
    for (const listener of [...this.shown]) listener();
  }

  async emitTextInputDidHide(): Promise<void> {
    await asyncSetTimeout(UI_DEBOUNCE_TIME_MS + 2);
    for (const listener of [...this.hidden]) listener();
  }

  onTextInputDidShow(listener: Listener): void {
    this.shown.add(listener);
  }

  onTextInputDidHide(listener: Listener): void {
    this.hidden.add(listener);
  }

  removeTextInputDidShow(listener: Listener): void {
    this.shown.delete(listener);
  }

  removeTextInputDidHide(listener: Listener): void {
    this.hidden.delete(listener);
  }

  isTextInputOpened(): boolean {
    return this.opened;
  }

  private set(opened: boolean): void {
    this.opened = opened;
  }
}

export const textInputBus = new TextInputBus();
