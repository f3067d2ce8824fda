/*
 * Renders a pressable label whose box and text styles are built in layers: the base style, then
 * the merged preset, then the preset's selected styles while selected. The remaining props are
 * spread after the defaults, so a caller's `style` replaces the whole box style, including preset
 * and selected parts, while the text styles stay in force.
 */
import { StyleSheet } from 'react-native';
import { selectedProps } from '../accessibilityProps';
import { NO_RETENTION } from './ButtonWrapper';
import { Constants } from './Constants';
import { KzText } from './KzText';
import { KzTouchableOpacity, type KzTouchableOpacityProps } from './KzTouchableOpacity';
import { KzView } from './KzView';
import { mergePresets, type Preset } from './presets';
import { TextStyles } from './TextStyles';

export interface TextButtonProps extends KzTouchableOpacityProps {
  preset?: Preset;
  styleOverrides?: Preset;
  uppercase?: boolean;
  selected?: boolean;
}

export function TextButton({
  preset,
  styleOverrides,
  uppercase,
  selected,
  children,
  ...other
}: TextButtonProps) {
  // styleOverrides comes second so that it wins over the preset key by key; either may be
  // undefined, because mergePresets treats a missing entry as empty.
  const merged = mergePresets([preset, styleOverrides]);
  return (
    <KzView stopEventPropagation>
      <KzTouchableOpacity
        {...selectedProps(selected)}
        style={[styles.button, merged.button, selected && merged.buttonSelected]}
        pressRetentionOffset={NO_RETENTION}
        {...other}
      >
        <KzText
          uppercase={uppercase}
          style={[TextStyles.button, merged.text, selected && merged.textSelected]}
        >
          {children}
        </KzText>
      </KzTouchableOpacity>
    </KzView>
  );
}

const styles = StyleSheet.create({
  button: {
    borderWidth: 2,
    borderColor: 'transparent',
    margin: 'auto',
    paddingVertical: Constants.padding,
    paddingHorizontal: Math.max(Constants.padding, Constants.cornerRadius),
    borderRadius: Constants.cornerRadius,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
