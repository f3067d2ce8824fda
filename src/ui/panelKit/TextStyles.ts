import { StyleSheet } from 'react-native';

export const TextStyles = StyleSheet.create({
  default: { fontSize: 16, lineHeight: 19 },
  button: { fontSize: 14, color: 'white' },
  headline: { fontSize: 24, lineHeight: 28 },
  title: { fontSize: 24, lineHeight: 28 },
  subheader: { fontSize: 16, lineHeight: 19 },
  caption: { fontSize: 12, lineHeight: 14 },
  small: { fontSize: 10, lineHeight: 11 },
  link: { fontSize: 16, lineHeight: 19, textDecorationLine: 'underline', color: 'lightgray' },
});
