import type { EmulatedMouse } from './types';

export const emulatedMouse: EmulatedMouse = {
  suppress(release) {
    // Chrome logs an error for an event that is not cancelable, and no click follows it. `release` lacks that property.
    if (window.event?.cancelable) release.preventDefault();
    if ((release.nativeEvent as { type?: string }).type !== 'touchend') return;
    window.addEventListener('pointerdown', endEmulation, { capture: true, once: true });
  },
};

/**
 * After a tap, react-native-web ignores the mouse until it has seen the emulated `mouseup`. With that suppressed, it
 * would swallow the next real click.
 */
function endEmulation({ pointerType }: PointerEvent): void {
  if (pointerType === 'mouse') document.dispatchEvent(new MouseEvent('mouseup'));
}
