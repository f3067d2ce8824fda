import type { DebugKeys } from './types';

export const debugKeys: DebugKeys = {
  onPress(listener) {
    // Ctrl plus the key below Escape, on any keyboard layout.
    const onKey = ({ ctrlKey, code }: KeyboardEvent) => {
      if (ctrlKey && code === 'Backquote') listener();
    };
    window.addEventListener('keydown', onKey);
    return () => window.removeEventListener('keydown', onKey);
  },
};
