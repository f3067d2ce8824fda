import Svg, { Path } from 'react-native-svg';
import { type Drawing, drawings } from './drawings';

export type IconName = keyof typeof drawings;

export interface IconDrawingProps {
  width: number;
  height: number;
  color: string;
}

/** The pen draws 2 of the grid's 24 units; on small icons more, so that their lines do not fade. */
const pen = (size: number) => Math.min(3.2, Math.max(2, 36 / size));

const component =
  ({ line, solid }: Drawing) =>
  ({ width, height, color }: IconDrawingProps) => (
    <Svg
      width={width}
      height={height}
      viewBox="0 0 24 24"
      fill="none"
      stroke={color}
      strokeWidth={pen(width)}
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      {solid && <Path d={solid} fill={color} />}
      {line && <Path d={line} />}
    </Svg>
  );

/** The drawing of each icon as a component. */
export const Icons = Object.fromEntries(
  Object.entries(drawings).map(([name, drawing]) => [name, component(drawing)]),
) as Record<IconName, ReturnType<typeof component>>;
