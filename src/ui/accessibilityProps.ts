import { Platform, type TextInputProps } from 'react-native';

const IS_WEB = Platform.OS === 'web';

/** Marks a button as on or off. In ARIA a button is "pressed"; only tabs and options are "selected". */
export const selectedProps = (selected: boolean | undefined): object =>
  IS_WEB ? { 'aria-pressed': selected } : { 'aria-selected': selected };

/** In a browser, keeps the keyboard and screen readers out of a view that is mounted but out of sight. */
export const inertProps = (inert: boolean): object => (IS_WEB ? { inert } : {});

/** In a browser, binds handlers to keys, by `KeyboardEvent.key`, while the focus is in a view. */
export function keyProps(handlers: Record<string, (view: HTMLElement) => void>): object {
  // Capture phase: touchables replace `onKeyDown` with their own.
  const onKeyDownCapture = (event: KeyboardEvent) => {
    const handler = handlers[event.key];
    if (!handler || event.altKey || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    event.stopPropagation();
    handler(event.currentTarget as HTMLElement);
  };
  return IS_WEB ? { onKeyDownCapture } : {};
}

/** In a browser, reports when a view gets the focus by keyboard rather than by a press. */
export function keyboardFocusProps(listener: () => void): object {
  const onFocus = ({ target }: FocusEvent) => (target as Element).matches(':focus-visible') && listener();
  return IS_WEB ? { onFocus } : {};
}

const WEB_AUTOCOMPLETE: Record<string, string> = { 'birthdate-full': 'bday', 'username-new': 'username' };

/** Translates the Android autofill hints that HTML names differently. */
export const autoCompleteProps = (hint: TextInputProps['autoComplete']): object => ({
  autoComplete: (IS_WEB && hint && WEB_AUTOCOMPLETE[hint]) || hint,
});

const click = (view: HTMLElement) => view.click();

/** For tabs, radio buttons and checkboxes, which React Native Web activates with Enter only. */
export const PRESS_ON_SPACE = keyProps({ ' ': click });

/** For text links, which React Native Web makes focusable but does not activate. */
export const PRESS_ON_ENTER = keyProps({ Enter: click });
