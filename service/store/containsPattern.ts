const MAX_SEARCH_LENGTH = 200;

/** Drops the "@" or "#" with which the app writes user names and hashtags. */
export const searchTerm = (text: string | null | undefined): string =>
  (text ?? '').trim().replace(/^[@#]/, '');

/**
 * Returns a GLOB pattern for strings that contain the text, ignoring case in every script. SQLite's own LIKE
 * and lower() fold ASCII only, and would not find Åsa by "åsa".
 */
export function containsPattern(text: string): string {
  const classes = Array.from(text.trim().slice(0, MAX_SEARCH_LENGTH), (character) => {
    const cases = [character, character.toLowerCase(), character.toUpperCase()];
    const variants = new Set(cases.filter((variant) => [...variant].length === 1));
    return variants.size > 1 || '*?['.includes(character) ? `[${[...variants].join('')}]` : character;
  });
  return `*${classes.join('')}*`;
}
