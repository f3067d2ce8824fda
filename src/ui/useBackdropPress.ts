import { useState } from 'react';

const DOUBLE_TAP_MS = 300;

/**
 * Returns the press handler of a backdrop that is mounted as its dialog opens. If it is younger, the first press of a
 * double tap has opened the dialog, and the second is ignored.
 */
export function useBackdropPress(dismiss: () => void): () => void {
  const [openedAt] = useState(Date.now);
  return () => {
    if (Date.now() - openedAt >= DOUBLE_TAP_MS) dismiss();
  };
}
