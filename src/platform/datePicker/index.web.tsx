import { createElement } from 'react';
import { Text, View } from 'react-native';
import { formatDate } from './dates';
import type { DatePickerProps } from './types';

const INPUT = {
  position: 'absolute',
  inset: 0,
  width: '100%',
  height: '100%',
  margin: 0,
  opacity: 0,
  cursor: 'pointer',
} as const;

/** A date field that opens the browser's picker. */
export function DatePicker({
  value,
  onChange,
  onOpen,
  onClose,
  maximumDate,
  placeholder,
  style,
  textStyle,
  placeholderStyle,
}: DatePickerProps) {
  return (
    <View style={style}>
      <Text style={value ? textStyle : placeholderStyle}>{value || placeholder}</Text>
      {createElement('input', {
        type: 'date',
        'aria-label': placeholder,
        value: value ?? '',
        max: maximumDate && formatDate(maximumDate),
        style: INPUT,
        // A press anywhere on the field opens the picker, not only one on the browser's small button.
        onClick: (event: React.MouseEvent<HTMLInputElement>) => event.currentTarget.showPicker?.(),
        onFocus: onOpen,
        onBlur: onClose,
        onChange: (event: React.ChangeEvent<HTMLInputElement>) => {
          const { value: chosen, validity } = event.currentTarget;
          if (chosen && validity.valid) onChange?.(chosen);
        },
      })}
    </View>
  );
}
