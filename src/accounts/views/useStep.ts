import { useRef, useState } from 'react';
import { getLogger } from '#/runtime/logging/getLogger';
import { NEW_CODE_TEXTS, type Refusal, refusalOf } from '../refusals';

const logger = getLogger('Accounts');

export interface Step {
  isBusy: boolean;
  refusal: Refusal | undefined;
  /** Runs one action at a time, and keeps its error. */
  run(action: () => Promise<unknown>): Promise<void>;
  /** Wraps an input's change handler, so that it clears the previous error. */
  onAnswer<Answer>(change: (answer: Answer) => void): (answer: Answer) => void;
}

/** The busy and error state of a form step. */
export function useStep(): Step {
  const [isBusy, setBusy] = useState(false);
  const [refusal, setRefusal] = useState<Refusal>();
  const running = useRef(false);
  return {
    isBusy,
    refusal,
    onAnswer: (change) => (answer) => {
      setRefusal(undefined);
      change(answer);
    },
    async run(action) {
      if (running.current) return;
      running.current = true;
      setBusy(true);
      setRefusal(undefined);
      try {
        await action();
      } catch (error) {
        const refused = refusalOf(error, NEW_CODE_TEXTS);
        if (refused !== error) logger.error(`A step failed: ${error}`);
        setRefusal(refused);
      }
      running.current = false;
      setBusy(false);
    },
  };
}
