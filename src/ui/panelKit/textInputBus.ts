import { asyncSetTimeout, UI_DEBOUNCE_TIME_MS } from './timing';

type Listener = () => void;

/**
 * Tells the panels whether a text input is open, and with it the on-screen keyboard.
 * The show event waits longer than the hide event: when the focus moves between inputs, the input stays open.
 */
class TextInputBus {
  private opened = false;
  // The first listener of each event keeps the state, so that all others find it up to date.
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
