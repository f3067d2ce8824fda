import { type ReactNode, useEffect, useRef, useState } from 'react';
import { HashTagSearchQuery, UserSearchQuery } from '#/data/lists/searches';
import { keyboard } from '#/platform/keyboard';
import { useStableCallback } from '../useStableCallback';
import { type CompletionState, createCompletionState, findWord, insertName } from './completion';
import type { Forwarded, RichTextFields, Suggestion } from './fields';

export interface RichTextInputControllerProps extends Forwarded {
  /** The text. The controller reports its own changes, and adopts those of the owner. */
  value?: string;
  enableHashTags?: boolean;
  /** The keyboard and the suggestions close when this changes from true to false. */
  editing?: boolean;
  onChangeText?: (text: string) => void;
  children: (fields: RichTextFields) => ReactNode;
}

const SUGGESTIONS = 20;

/** Manages the text being edited, and suggests names for the "@" or "#" word at the caret. */
export function RichTextInputController({
  value = '',
  enableHashTags = false,
  editing,
  onChangeText,
  children,
  maxLength,
  ...forwarded
}: RichTextInputControllerProps): ReactNode {
  const [state, setState] = useState<CompletionState>(() => createCompletionState(value));
  const { text, userSearchText, hashSearchText, suggestionType } = state;
  /** Is ahead of `state` until the next render. */
  const latest = useRef(state);
  const change = useStableCallback((next: CompletionState) => {
    const hasNewText = next.text !== latest.current.text;
    latest.current = next;
    setState(next);
    if (hasNewText) onChangeText?.(next.text);
  });

  useEffect(() => {
    if (latest.current.text === value) return;
    latest.current = createCompletionState(value);
    setState(latest.current);
  }, [value]);

  const wasEditing = useRef(editing);
  useEffect(() => {
    const ended = wasEditing.current && !editing;
    wasEditing.current = editing;
    if (!ended) return;
    change(createCompletionState(latest.current.text));
    keyboard.dismiss();
  }, [editing, change]);

  const select = (suggestion: Suggestion) => {
    const name = suggestion.__typename === 'User' ? suggestion.username : suggestion.name;
    change(insertName(latest.current, name ?? '', maxLength));
  };
  const fields = (suggestions: Suggestion[]): RichTextFields => ({
    ...forwarded,
    maxLength,
    value: text,
    onChangeText: (typed) => change(findWord({ ...latest.current, text: typed }, enableHashTags)),
    onSelectionChange: ({ nativeEvent: { selection } }) =>
      change(findWord({ ...latest.current, selection }, enableHashTags)),
    suggestionType,
    suggestions,
    onSuggestionSelected: select,
  });
  return (
    <UserSearchQuery first={SUGGESTIONS} searchText={userSearchText}>
      {(users) => (
        <HashTagSearchQuery first={SUGGESTIONS} searchText={hashSearchText}>
          {(tags) => children(fields(suggestionType === 'MENTION' ? users.dataList : tags.dataList))}
        </HashTagSearchQuery>
      )}
    </UserSearchQuery>
  );
}
