import { useRef, useState } from 'react';
import { getLogger } from '#/runtime/logging/getLogger';
import { NEW_CODE_TEXTS, type Refusal, refusalOf } from '../refusals';

const logger = getLogger('Accounts');

export interface Step {
  isBusy: boolean;
  refusal: Refusal | undefined;
  /** Does one thing at a time, and keeps why it was refused. */
  run(action: () => Promise<unknown>): Promise<void>;
  /** For a field: what was wrong with the answer before no longer counts. */
  onAnswer<Answer>(change: (answer: Answer) => void): (answer: Answer) => void;
}

/** What a screen that asks for something does with the answer. */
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
