import { Emitter } from '#/platform/events/Emitter';
import { asyncSetTimeout, UI_DEBOUNCE_TIME_MS } from './timing';

type Listener = () => void;

/**
 * Notifies panels when a text input, and so the on-screen keyboard, opens or closes. The show event is delayed longer
 * than the hide event, so the state stays open when focus moves between inputs.
 */
class TextInputBus {
  private opened = false;
  private readonly emitter = new Emitter<{ show: []; hide: [] }>();

  async emitTextInputDidShow(): Promise<void> {
    await asyncSetTimeout(UI_DEBOUNCE_TIME_MS + 4);
    this.opened = true;
    this.emitter.emit('show');
  }

  async emitTextInputDidHide(): Promise<void> {
    await asyncSetTimeout(UI_DEBOUNCE_TIME_MS + 2);
    this.opened = false;
    this.emitter.emit('hide');
  }

  onTextInputDidShow(listener: Listener): void {
    this.emitter.on('show', listener);
  }

  onTextInputDidHide(listener: Listener): void {
    this.emitter.on('hide', listener);
  }

  removeTextInputDidShow(listener: Listener): void {
    this.emitter.off('show', listener);
  }

  removeTextInputDidHide(listener: Listener): void {
    this.emitter.off('hide', listener);
  }

  isTextInputOpened(): boolean {
    return this.opened;
  }
}

export const textInputBus = new TextInputBus();
