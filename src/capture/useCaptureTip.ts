import { useEffect, useState } from 'react';
import { Onboarding } from '#/app/contexts/Onboarding';
import { HardwareInputs, type InputEmitter } from '#/runtime';
import { ChannelLogger } from '#/runtime/logging/log';
import { type CaptureTip, Movement } from './captureTips';

const log = new ChannelLogger('Capture');

/** For users who do not follow a tip, or whose device cannot tell. */
const MAX_DURATION_MS = 10_000;
/** How long a tip stays after it was followed. */
const DONE_DURATION_MS = 900;

interface Options {
  inputs: InputEmitter;
  tips: readonly CaptureTip[];
  /** Whether there is room for a tip now. */
  isActive: boolean;
}

/** Goes through the tips that this device has not shown yet. */
export function useCaptureTip({ inputs, tips, isActive }: Options) {
  const [unseen, setUnseen] = useState<readonly CaptureTip[]>([]);
  const [progress, setProgress] = useState(0);
  const tip = isActive ? unseen[0] : undefined;
  const isDone = progress >= 1;

  useEffect(() => {
    const onboarding = Onboarding.getSingleton();
    Promise.all(tips.map(({ key }) => onboarding.check(key))).then(
      (seen) => setUnseen(tips.filter((_, i) => !seen[i])),
      (error) => log.warn('Failed to read the capture tips', error),
    );
  }, [tips]);

  useEffect(() => {
    if (!tip) return;
    Onboarding.getSingleton()
      .checkAndSet(tip.key)
      .catch((error) => log.warn('Failed to save a capture tip', error));
    const movement = new Movement();
    const listener = inputs.on(HardwareInputs.VIEWPORT_UPDATED, (camera) => {
      // In steps, so that few frames render.
      const next = Math.min(1, Math.floor(tip.progress(movement.update(camera)) * 20) / 20);
      setProgress((last) => Math.max(last, next));
    });
    return () => {
      inputs.remove(HardwareInputs.VIEWPORT_UPDATED, listener);
      setProgress(0);
    };
  }, [inputs, tip]);

  useEffect(() => {
    if (!tip) return;
    const next = () => setUnseen((rest) => rest.slice(1));
    const timer = setTimeout(next, isDone ? DONE_DURATION_MS : MAX_DURATION_MS);
    return () => clearTimeout(timer);
  }, [tip, isDone]);

  return {
    tip,
    progress,
    /** Shows no more tips during this recording. */
    skip: () => setUnseen([]),
  };
}
