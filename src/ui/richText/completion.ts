export type SuggestionType = 'MENTION' | 'HASHTAG';

export interface Selection {
  start: number;
  end: number;
}

/** The text being edited and the word being autocompleted. */
export interface CompletionState {
  text: string;
  selection: Selection;
  /** At most one of the two is non-empty. */
  userSearchText: string;
  hashSearchText: string;
  /** Index of the word's "@" or "#", or -1 if there is none. */
  searchTextIndex: number;
  suggestionType: SuggestionType;
}

export const SIGILS = { MENTION: '@', HASHTAG: '#' } as const;

export const createCompletionState = (text: string): CompletionState => ({
  text,
  selection: { start: 0, end: 0 },
  userSearchText: '',
  hashSearchText: '',
  searchTextIndex: -1,
  suggestionType: 'MENTION',
});

const isWordCharacter = (code: number) =>
  (code >= 97 && code <= 122) || // a to z
  (code >= 65 && code <= 90) || // A to Z
  (code >= 48 && code <= 57) || // 0 to 9
  code === 95 || // _
  code === 45; // -

/**
 * Returns the start index of the word with this sigil that contains the selection, or -1. A caret right after the
 * word counts. Scans only around the caret, regardless of text length.
 */
function wordAt(text: string, sigil: string, { start, end }: Selection): number {
  let before = start;
  while (before > 0 && isWordCharacter(text.charCodeAt(before - 1))) before -= 1;
  for (const index of [before - 1, start]) {
    if (text[index] === sigil && end <= wordEnd(text, index) && wordEnd(text, index) > index + 1)
      return index;
  }
  return -1;
}

function wordEnd(text: string, index: number): number {
  let end = index + 1;
  while (end < text.length && isWordCharacter(text.charCodeAt(end))) end += 1;
  return end;
}

/** Finds the word to complete after a text or selection change. Mentions take precedence over hashtags. */
export function findWord(state: CompletionState, enableHashTags: boolean): CompletionState {
  const { text, selection } = state;
  for (const suggestionType of enableHashTags ? (['MENTION', 'HASHTAG'] as const) : (['MENTION'] as const)) {
    const searchTextIndex = wordAt(text, SIGILS[suggestionType], selection);
    if (searchTextIndex < 0) continue;
    const word = text.slice(searchTextIndex + 1, wordEnd(text, searchTextIndex));
    const isMention = suggestionType === 'MENTION';
    return {
      ...state,
      userSearchText: isMention ? word : '',
      hashSearchText: isMention ? '' : word,
      searchTextIndex,
      suggestionType,
    };
  }
  if (!state.userSearchText && !state.hashSearchText) return state;
  return {
    ...state,
    userSearchText: '',
    hashSearchText: '',
    searchTextIndex: -1,
    suggestionType: 'HASHTAG',
  };
}

/** Replaces the word with a name. No-op if the result would exceed `maxLength`. */
export function insertName(state: CompletionState, name: string, maxLength?: number): CompletionState {
  const { text, suggestionType, searchTextIndex, userSearchText, hashSearchText } = state;
  if (searchTextIndex < 0) return state;
  const word = suggestionType === 'MENTION' ? userSearchText : hashSearchText;
  const before = text.slice(0, searchTextIndex);
  const after = text.slice(searchTextIndex + 1 + word.length);
  const next = `${before}${SIGILS[suggestionType]}${name}${after} `;
  if (maxLength && next.length > maxLength) return state;
  return {
    ...state,
    text: next,
    // Inputs move the caret to the end when their value is replaced.
    selection: { start: next.length, end: next.length },
    userSearchText: '',
    hashSearchText: '',
    searchTextIndex: -1,
  };
}
