import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { DatePicker } from '#/platform/datePicker';
import { ClearButton } from './ClearButton';
import { InputFocusController } from './InputFocusController';
import { InputStyles } from './InputStyles';

const APP_START = new Date();

export interface DateInputProps {
  /** "YYYY-MM-DD" */
  value?: string;
  onChangeText?: (date: string) => void;
  onClearButtonPress?: () => void;
  width?: number;
  style?: StyleProp<ViewStyle>;
  noFutureDates?: boolean;
  onFocus?: () => void;
  onBlur?: () => void;
}

/** A date input. */
export function DateInput({
  value,
  onChangeText,
  onClearButtonPress,
  width,
  style = {},
  noFutureDates = false,
  onFocus,
  onBlur,
}: DateInputProps) {
  return (
    <InputFocusController onFocus={onFocus} onBlur={onBlur}>
      {(focus) => (
        <View>
          <DatePicker
            value={value}
            onChange={onChangeText}
            onOpen={focus.onFocus}
            onClose={focus.onBlur}
            maximumDate={noFutureDates ? APP_START : undefined}
            placeholder="Select date"
            confirmText="Done"
            confirmColor="#147EFB"
            cancelText="Cancel"
            textStyle={InputStyles.inputText}
            placeholderStyle={InputStyles.inputPlaceholderText}
            style={[
              styles.box,
              InputStyles.input,
              focus.focused && InputStyles.inputFocused,
              width !== undefined && { width },
              style,
            ]}
          />
          {!!value && <ClearButton onPress={onClearButtonPress} />}
        </View>
      )}
    </InputFocusController>
  );
}

const styles = StyleSheet.create({ box: { alignItems: 'flex-start', justifyContent: 'center' } });
