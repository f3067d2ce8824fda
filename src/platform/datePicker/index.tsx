import DateTimePicker, { DateTimePickerAndroid } from '@react-native-community/datetimepicker';
import { useState } from 'react';
import { Modal, Platform, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { toDate, toText } from './dates';
import type { DatePickerProps } from './types';

/** A date field that opens the native picker. */
export function DatePicker(props: DatePickerProps) {
  const { value, onChange, onOpen, onClose, latest, placeholder, confirmText, confirmColor, cancelText } =
    props;
  /** The iOS picker's value; undefined while hidden. */
  const [turned, setTurned] = useState<Date>();
  const shown = toDate(value) ?? latest ?? new Date();

  const open = () => {
    onOpen?.();
    if (Platform.OS === 'ios') {
      setTurned(shown);
      return;
    }
    DateTimePickerAndroid.open({
      mode: 'date',
      display: 'spinner',
      value: shown,
      maximumDate: latest,
      positiveButton: { label: confirmText, textColor: confirmColor },
      negativeButton: { label: cancelText },
      onValueChange: (_, date) => {
        onChange?.(toText(date));
        onClose?.();
      },
      onDismiss: onClose,
    });
  };

  const close = (chosen?: Date) => {
    setTurned(undefined);
    if (chosen) onChange?.(toText(chosen));
    onClose?.();
  };

  return (
    <>
      <TouchableOpacity
        accessibilityRole="button"
        accessibilityLabel={placeholder}
        style={props.style}
        onPress={open}
      >
        <Text style={value ? props.textStyle : props.placeholderStyle}>{value || placeholder}</Text>
      </TouchableOpacity>
      {turned && (
        <Modal transparent animationType="slide" onRequestClose={() => close()}>
          <TouchableOpacity accessibilityLabel={cancelText} style={styles.outside} onPress={() => close()} />
          <View style={styles.sheet}>
            <View style={styles.buttons}>
              <TouchableOpacity accessibilityRole="button" style={styles.button} onPress={() => close()}>
                <Text style={styles.cancel}>{cancelText}</Text>
              </TouchableOpacity>
              <TouchableOpacity
                accessibilityRole="button"
                style={styles.button}
                onPress={() => close(turned)}
              >
                <Text style={[styles.confirm, { color: confirmColor }]}>{confirmText}</Text>
              </TouchableOpacity>
            </View>
            <DateTimePicker
              mode="date"
              display="spinner"
              themeVariant="light"
              value={turned}
              maximumDate={latest}
              onValueChange={(_, date) => setTurned(date)}
            />
          </View>
        </Modal>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  outside: { flex: 1, backgroundColor: 'rgba(0,0,0,0.3)' },
  sheet: { backgroundColor: 'white', paddingBottom: 34 },
  buttons: { flexDirection: 'row', justifyContent: 'space-between' },
  button: { height: 48, paddingHorizontal: 20, justifyContent: 'center' },
  cancel: { fontSize: 17, color: '#666' },
  confirm: { fontSize: 17, fontWeight: '600' },
});
