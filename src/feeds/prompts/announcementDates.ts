/** The format of the acknowledged mark, a UTC time. */
export const DATE_FORMAT_STRING = 'YYYY-MM-DD HH:mm';

const MARK = /^\d{4}-\d\d-\d\d \d\d:\d\d$/;
const MINUTE_MS = 60_000;

const toMark = (time: number) =>
  Number.isNaN(time) ? 'Invalid date' : new Date(time).toISOString().slice(0, 16).replace('T', ' ');

/** Formats a date to the minute: a time ending in "Z" in UTC, any other in the device's time zone. */
export function formatDate(text: string): string {
  if (MARK.test(text)) return text;
  // `Date` reads a bare ISO date as UTC, and on Hermes it needs the "T".
  const date = new Date(text.replace(/^\d{4}-\d\d-\d\d$/, '$&T00:00').replace(/^(\d{4}-\d\d-\d\d) /, '$1T'));
  return toMark(date.getTime() - (text.endsWith('Z') ? 0 : date.getTimezoneOffset() * MINUTE_MS));
}

/** Reads a date as UTC. Returns an invalid `Date` for a text that is none. */
export function parseDate(text: string): Date {
  if (text.endsWith('Z')) return new Date(text);
  const mark = formatDate(text);
  return new Date(MARK.test(mark) ? `${mark.replace(' ', 'T')}:00.000Z` : Number.NaN);
}

/** Minutes since 1970, or NaN. The mark keeps no seconds, so comparisons must not either. */
export const minuteOf = (text: string): number => Math.floor(parseDate(text).getTime() / MINUTE_MS);
