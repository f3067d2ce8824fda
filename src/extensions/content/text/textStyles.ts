export const Fonts = ['Helvetica', 'Arial', 'Courier'] as const;
export type Font = (typeof Fonts)[number];

/** The text colours in picker order: CSS colour to 24-bit RGB. */
export const ColorMap = {
  '#0088FF': 0x0088ff,
  '#AADD22': 0xaadd22,
  '#FFAA00': 0xffaa00,
  '#FF7700': 0xff7700,
  '#FF0033': 0xff0033,
  '#9911AA': 0x9911aa,
} as const;
export type ColorCode = keyof typeof ColorMap;
