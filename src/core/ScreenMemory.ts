import { createContext } from 'react';

/** A comment that the user is writing. */
export interface CommentDraft {
  text: string;
  /** The last comment without a confirmation. It may be stored, if only the response was lost. */
  unconfirmed?: { id: string; text: string };
}

/** What a screen keeps beside its props while others cover it. Changes re-render nothing. */
export class ScreenMemory {
  /** The variables of the lists of which the screen has loaded more than the first page. */
  readonly pagedLists = new Set<string>();
  /** The list that was scrolled last, and its offset. */
  scroll = { list: '', offset: 0 };
  /** By the id of the commented object. */
  readonly commentDrafts = new Map<string, CommentDraft>();
  /** The memory of the sheet that is open over the screen. */
  sheet?: ScreenMemory;
}

/** Undefined outside of a screen. */
export const ScreenMemoryContext = createContext<ScreenMemory | undefined>(undefined);
