/** Whether a click came from a keyboard, screen reader or switch rather than a touch or mouse. */
export function isAssistiveClick({ nativeEvent }: { nativeEvent: object }): boolean {
  return !('detail' in nativeEvent && nativeEvent.detail) && !Object.hasOwn(nativeEvent, 'pointerType');
}
