import { createContext } from 'react';

/** What a screen keeps beside its props while others cover it. Changes re-render nothing. */
export class ScreenMemory {
  /** The variables of the lists of which the screen has loaded more than the first page. */
  readonly pagedLists = new Set<string>();
  /** The list that was scrolled last, and its offset. */
  scroll = { list: '', offset: 0 };
  /** The memory of the sheet that is open over the screen. */
  sheet?: ScreenMemory;
}

/** Undefined outside of a screen. */
export const ScreenMemoryContext = createContext<ScreenMemory | undefined>(undefined);
