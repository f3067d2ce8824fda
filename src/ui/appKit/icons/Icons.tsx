import Svg, { Path } from 'react-native-svg';
import { type Drawing, drawings } from './drawings';

export type IconName = keyof typeof drawings;

export interface IconDrawingProps {
  width: number;
  height: number;
  color: string;
  shadow?: boolean;
}

/**
 * A soft shadow of wider strokes, by how much wider and how opaque they are. The style "drop-shadow" does nothing on
 * iPhones, nor on Android before version 12.
 */
const SHADOW = [
  [3.6, 0.1],
  [2.4, 0.1],
  [1.2, 0.15],
] as const;

/** On web, the icon would otherwise render below its button's background. */
const ABOVE_BACKGROUND = { position: 'relative' } as const;

/** Stroke width: 2 of the 24 grid units, thicker on small icons to keep them legible. */
const getStrokeWidth = (size: number) => Math.min(3.2, Math.max(2, 36 / size));

const component =
  ({ line, solid }: Drawing) =>
  ({ width, height, color, shadow }: IconDrawingProps) => (
    <Svg
      width={width}
      height={height}
      viewBox="0 0 24 24"
      fill="none"
      stroke={color}
      strokeWidth={getStrokeWidth(width)}
      strokeLinecap="round"
      strokeLinejoin="round"
      style={ABOVE_BACKGROUND}
    >
      {shadow &&
        SHADOW.map(([extraWidth, opacity]) => (
          <Path
            key={extraWidth}
            d={`${solid ?? ''}${line ?? ''}`}
            transform="translate(0 0.7)"
            stroke={`rgba(0,0,0,${opacity})`}
            strokeWidth={getStrokeWidth(width) + extraWidth}
          />
        ))}
      {solid && <Path d={solid} fill={color} />}
      {line && <Path d={line} />}
    </Svg>
  );

/** One component per icon. */
export const Icons = Object.fromEntries(
  Object.entries(drawings).map(([name, drawing]) => [name, component(drawing)]),
) as Record<IconName, ReturnType<typeof component>>;
