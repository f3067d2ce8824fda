import { type ReactNode, useEffect, useRef, useState } from 'react';
import { HashTagSearchQuery, UserSearchQuery } from '#/data/lists/searches';
import { useLatest } from '#/platform/hooks/useLatest';
import { keyboard } from '#/platform/keyboard';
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

  const latestOnChangeText = useLatest(onChangeText);
  const lastReportedText = useRef(text);
  // Before the report: a value that is one keystroke behind must not replace the text.
  useEffect(() => {
    if (lastReportedText.current === value) return;
    lastReportedText.current = value;
    setState(createCompletionState(value));
  }, [value]);
  useEffect(() => {
    if (lastReportedText.current === text) return;
    lastReportedText.current = text;
    latestOnChangeText.current?.(text);
  }, [text]);

  const wasEditing = useRef(editing);
  useEffect(() => {
    const ended = wasEditing.current && !editing;
    wasEditing.current = editing;
    if (!ended) return;
    setState((previous) => createCompletionState(previous.text));
    keyboard.dismiss();
  }, [editing]);

  const select = (suggestion: Suggestion) => {
    const name = suggestion.__typename === 'User' ? suggestion.username : suggestion.name;
    setState((previous) => insertName(previous, name ?? '', maxLength));
  };
  const fields = (suggestions: Suggestion[]): RichTextFields => ({
    ...forwarded,
    maxLength,
    value: text,
    onChangeText: (typed) => setState((previous) => findWord({ ...previous, text: typed }, enableHashTags)),
    onSelectionChange: ({ nativeEvent: { selection } }) =>
      setState((previous) => findWord({ ...previous, selection }, enableHashTags)),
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
