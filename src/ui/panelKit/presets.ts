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
export function mergePresets<Given>(presets: Given): Given extends readonly unknown[] ? Preset : Given;
export function mergePresets(presets: unknown): unknown {
  if (!Array.isArray(presets)) return presets;
  const parts = new Map<string, unknown[]>();
  for (const preset of presets as Record<string, unknown>[]) {
    for (const [name, style] of Object.entries(preset ?? {})) {
      const styles = parts.get(name);
      if (styles) styles.push(style);
      else parts.set(name, [style]);
    }
  }
  return Object.fromEntries(
    Array.from(parts, ([name, styles]) => [name, StyleSheet.flatten(styles as StyleProp<ViewStyle>)]),
  );
}
