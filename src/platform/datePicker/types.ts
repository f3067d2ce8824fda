import type { StyleProp, TextStyle, ViewStyle } from 'react-native';

export interface DatePickerProps {
  /** "YYYY-MM-DD"; undefined until a date is chosen. */
  value?: string;
  onChange?: (date: string) => void;
  onOpen?: () => void;
  onClose?: () => void;
  /** The latest selectable date. */
  maximumDate?: Date;
  placeholder: string;
  confirmText: string;
  confirmColor: string;
  cancelText: string;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  placeholderStyle?: StyleProp<TextStyle>;
}
