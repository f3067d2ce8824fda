import type { StyleProp, TextStyle, ViewStyle } from 'react-native';

export interface DatePickerProps {
  /** "YYYY-MM-DD", or nothing chosen yet. */
  value?: string;
  onChange?: (date: string) => void;
  onOpen?: () => void;
  onClose?: () => void;
  /** No later day can be chosen. */
  latest?: Date;
  placeholder: string;
  confirmText: string;
  confirmColor: string;
  cancelText: string;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  placeholderStyle?: StyleProp<TextStyle>;
}
