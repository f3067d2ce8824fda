import { type StyleProp, View, type ViewStyle } from 'react-native';
import { type IconName, Icons } from './Icons';

export interface IconProps {
  name: IconName;
  size: number;
  color: string;
  /** For a light icon over a video. */
  shadow?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** Renders an icon by name. */
export function Icon({ name, size, color, shadow, style }: IconProps) {
  if (!Object.hasOwn(Icons, name)) throw new Error(`No such icon! ${name}`);
  const Drawing = Icons[name];
  const drawing = <Drawing width={size} height={size} color={color} shadow={shadow} />;
  return style ? <View style={style}>{drawing}</View> : drawing;
}
