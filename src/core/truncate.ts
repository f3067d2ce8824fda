import { splitGraphemes } from 'unicode-segmenter/grapheme';

/** Cuts a text to at most `maxLength` UTF-16 code units, before the character that does not fit. */
export function truncate(text: string, maxLength: number): string {
  if (text.length <= maxLength) return text;
  let length = 0;
  for (const character of splitGraphemes(text)) {
    if (length + character.length > maxLength) break;
    length += character.length;
  }
  return text.slice(0, length);
}
