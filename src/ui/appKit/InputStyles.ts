import { StyleSheet } from 'react-native';
import { Colors } from './Colors';

const inputText = {
  fontSize: 24,
  lineHeight: 24,
  fontFamily: 'DIN2014-Bold',
  textAlign: 'left',
  color: Colors.Black,
} as const;

/** What the fields of a form have in common. */
export const InputStyles = StyleSheet.create({
  input: { height: 50, borderBottomWidth: 1, borderBottomColor: Colors.GreyLight },
  /** The thicker line takes its place from the field, so that nothing moves. */
  inputFocused: { marginTop: 1, height: 49, borderBottomWidth: 2, borderBottomColor: Colors.Purple },
  textInput: {},
  phoneInput: {},
  inputText,
  inputPlaceholderText: { ...inputText, color: Colors.Grey },
});
