import { type ImageStyle, type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';

/** The look of a button, kept by a panel in a table of its own. The selected parts come on top while selected. */
export interface Preset {
  button?: StyleProp<ViewStyle>;
  buttonSelected?: StyleProp<ViewStyle>;
  image?: StyleProp<ImageStyle>;
  imageSelected?: StyleProp<ImageStyle>;
  text?: StyleProp<TextStyle>;
  textSelected?: StyleProp<TextStyle>;
}

/** Lays presets over one another, part by part: a later one wins where both set a property. */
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
