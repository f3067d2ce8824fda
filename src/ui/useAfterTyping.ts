import { useEffect, useState } from 'react';
import { keyboard } from '#/platform/keyboard';
import { useStableCallback } from './useStableCallback';

/** Delays `save` until the system has made its last change to the text that is being typed. */
export function useAfterTyping(save: () => unknown): () => void {
  const [state, setState] = useState<'idle' | 'waiting' | 'finished'>('idle');
  const saveLatest = useStableCallback(save);
  useEffect(() => {
    if (state !== 'finished') return;
    setState('idle');
    // In an effect, since the last change may not have been rendered when the field reports its end.
    saveLatest();
  }, [state, saveLatest]);
  return useStableCallback(() => {
    if (state !== 'idle') return;
    if (keyboard.finishText(() => setState('finished'))) setState('waiting');
    else saveLatest();
  });
}
