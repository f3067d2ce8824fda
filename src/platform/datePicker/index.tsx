import DateTimePicker, { DateTimePickerAndroid } from '@react-native-community/datetimepicker';
import { useState } from 'react';
import { Modal, Platform, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { formatDate, parseDate } from './dates';
import type { DatePickerProps } from './types';

/** A date field that opens the native picker. */
export function DatePicker(props: DatePickerProps) {
  const {
    value,
    onChange,
    onOpen,
    onClose,
    maximumDate,
    placeholder,
    confirmText,
    confirmColor,
    cancelText,
  } = props;
  /** The iOS picker's value; undefined while hidden. */
  const [draft, setDraft] = useState<Date>();
  const shown = parseDate(value) ?? maximumDate ?? new Date();

  const open = () => {
    onOpen?.();
    if (Platform.OS === 'ios') {
      setDraft(shown);
      return;
    }
    DateTimePickerAndroid.open({
      mode: 'date',
      display: 'spinner',
      value: shown,
      maximumDate,
      positiveButton: { label: confirmText, textColor: confirmColor },
      negativeButton: { label: cancelText },
      onValueChange: (_, date) => {
        onChange?.(formatDate(date));
        onClose?.();
      },
      onDismiss: onClose,
    });
  };

  const close = (chosen?: Date) => {
    setDraft(undefined);
    if (chosen) onChange?.(formatDate(chosen));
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
      {draft && (
        <Modal transparent animationType="slide" onRequestClose={() => close()}>
          <TouchableOpacity accessibilityLabel={cancelText} style={styles.backdrop} onPress={() => close()} />
          <View style={styles.sheet}>
            <View style={styles.buttons}>
              <TouchableOpacity accessibilityRole="button" style={styles.button} onPress={() => close()}>
                <Text style={styles.cancel}>{cancelText}</Text>
              </TouchableOpacity>
              <TouchableOpacity accessibilityRole="button" style={styles.button} onPress={() => close(draft)}>
                <Text style={[styles.confirm, { color: confirmColor }]}>{confirmText}</Text>
              </TouchableOpacity>
            </View>
            <DateTimePicker
              mode="date"
              display="spinner"
              themeVariant="light"
              value={draft}
              maximumDate={maximumDate}
              onValueChange={(_, date) => setDraft(date)}
            />
          </View>
        </Modal>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  backdrop: { flex: 1, backgroundColor: 'rgba(0,0,0,0.3)' },
  sheet: { backgroundColor: 'white', paddingBottom: 34 },
  buttons: { flexDirection: 'row', justifyContent: 'space-between' },
  button: { height: 48, paddingHorizontal: 20, justifyContent: 'center' },
  cancel: { fontSize: 17, color: '#666' },
  confirm: { fontSize: 17, fontWeight: '600' },
});
