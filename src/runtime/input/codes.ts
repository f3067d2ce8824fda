const LETTERS = [
  'A',
  'B',
  'C',
  'D',
  'E',
  'F',
  'G',
  'H',
  'I',
  'J',
  'K',
  'L',
  'M',
  'N',
  'O',
  'P',
  'Q',
  'R',
  'S',
  'T',
  'U',
  'V',
  'W',
  'X',
  'Y',
  'Z',
] as const;
type Letter = (typeof LETTERS)[number];

/** Values of `keyCode` in keyboard input payloads. */
export const KeyCodes = {
  BACKSPACE: 8,
  SHIFT_LEFT: 16,
  CTRL_LEFT: 17,
  ALT_LEFT: 18,
  LEFT_ARROW: 37,
  UP_ARROW: 38,
  RIGHT_ARROW: 39,
  DOWN_ARROW: 40,
  DELETE: 46,
  ...(Object.fromEntries(LETTERS.map((letter) => [letter, letter.charCodeAt(0)])) as Record<Letter, number>),
} as const;

/** Bit masks of the pressed mouse buttons. */
export const MouseCodes = {
  NO_BUTTON: 0,
  PRIMARY: 1,
  SECONDARY: 2,
  PRIMARY_AND_SECONDARY: 3,
  AUXILIARY: 4,
  FOURTH: 8,
  FIFTH: 16,
} as const;
