import type {
  NativeSyntheticEvent,
  StyleProp,
  TextInput,
  TextInputProps,
  TextInputSelectionChangeEventData,
  TextStyle,
  ViewStyle,
} from 'react-native';
import type { TagWithPreview, User } from '#/data/types';
import type { SuggestionType } from './completion';

export interface RichTextInputStyle {
  inputContainer?: StyleProp<ViewStyle>;
  input?: StyleProp<TextStyle>;
  suggestionsContainer?: StyleProp<ViewStyle>;
}

export type Suggestion = User | TagWithPreview;

/** Props forwarded to the input unchanged. */
export type Forwarded = Pick<
  TextInputProps,
  | 'placeholder'
  | 'testID'
  | 'autoFocus'
  | 'blurOnSubmit'
  | 'keyboardType'
  | 'secureTextEntry'
  | 'onSubmitEditing'
  | 'autoCapitalize'
  | 'autoCorrect'
  | 'onFocus'
  | 'onEndEditing'
  | 'onBlur'
  | 'multiline'
  | 'maxLength'
> & {
  style?: RichTextInputStyle;
  setRef?: (field: TextInput | null) => void;
  suggestionsBelow?: boolean;
};

export interface RichTextFields extends Forwarded {
  value: string;
  onChangeText: (text: string) => void;
  onSelectionChange: (event: NativeSyntheticEvent<TextInputSelectionChangeEventData>) => void;
  suggestionType: SuggestionType;
  suggestions: Suggestion[];
  onSuggestionSelected: (suggestion: Suggestion) => void;
}
