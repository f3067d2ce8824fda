import Svg, { Path } from 'react-native-svg';
import { type Drawing, drawings } from './drawings';

export type IconName = keyof typeof drawings;

export interface IconDrawingProps {
  width: number;
  height: number;
  color: string;
}

/** In a browser an icon would otherwise lie under the ground that fills its button. */
const ABOVE_GROUND = { position: 'relative' } as const;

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
      style={ABOVE_GROUND}
    >
      {solid && <Path d={solid} fill={color} />}
      {line && <Path d={line} />}
    </Svg>
  );

/** The drawing of each icon as a component. */
export const Icons = Object.fromEntries(
  Object.entries(drawings).map(([name, drawing]) => [name, component(drawing)]),
) as Record<IconName, ReturnType<typeof component>>;
