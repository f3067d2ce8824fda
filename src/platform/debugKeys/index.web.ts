import type { DebugKeys } from './types';

export const debugKeys: DebugKeys = {
  onPress(listener) {
    // Control and the key below Escape, whatever the keyboard's language writes on it.
    const onKey = ({ ctrlKey, code }: KeyboardEvent) => {
      if (ctrlKey && code === 'Backquote') listener();
    };
    window.addEventListener('keydown', onKey);
    return () => window.removeEventListener('keydown', onKey);
  },
};
