/** A click that no finger and no mouse made: a keyboard, a screen reader or a switch. */
export function isAssistiveClick({ nativeEvent }: { nativeEvent: object }): boolean {
  return !('detail' in nativeEvent && nativeEvent.detail) && !Object.hasOwn(nativeEvent, 'pointerType');
}
