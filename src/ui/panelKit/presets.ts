import { type ImageStyle, type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';

/** Button styles, defined by each panel. The selected styles are applied on top while selected. */
export interface Preset {
  button?: StyleProp<ViewStyle>;
  buttonSelected?: StyleProp<ViewStyle>;
  image?: StyleProp<ImageStyle>;
  imageSelected?: StyleProp<ImageStyle>;
  text?: StyleProp<TextStyle>;
  textSelected?: StyleProp<TextStyle>;
}

/** Merges presets key by key. Later presets win on conflicts. */
export function mergePresets<Input>(presets: Input): Input extends readonly unknown[] ? Preset : Input;
export function mergePresets(presets: unknown): unknown {
  if (!Array.isArray(presets)) return presets;
  const stylesByName = new Map<string, unknown[]>();
  for (const preset of presets as Record<string, unknown>[]) {
    for (const [name, style] of Object.entries(preset ?? {})) {
      const styles = stylesByName.get(name);
      if (styles) styles.push(style);
      else stylesByName.set(name, [style]);
    }
  }
  return Object.fromEntries(
    Array.from(stylesByName, ([name, styles]) => [name, StyleSheet.flatten(styles as StyleProp<ViewStyle>)]),
  );
}
