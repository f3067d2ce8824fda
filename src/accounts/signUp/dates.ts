const PARTS = { day: 'DD', month: 'MM', year: 'YYYY' } as const;
type Part = keyof typeof PARTS;

/** Returns the order of day, month and year in the locale. */
export function dateOrder(locale?: string): Part[] {
  const written = new Intl.DateTimeFormat(locale).formatToParts(new Date()).map(({ type }) => type);
  const order = written.filter((type): type is Part => type in PARTS);
  return order.length === 3 ? order : ['month', 'day', 'year'];
}

export const hintsOf = (order: readonly Part[]): string[] => order.map((part) => PARTS[part]);

/** Parses eight digits in the given order to "YYYY-MM-DD". Returns undefined for an invalid date. */
export function readDate(digits: string, order: readonly Part[]): string | undefined {
  let at = 0;
  const parts = { day: '', month: '', year: '' };
  for (const part of order) {
    parts[part] = digits.slice(at, at + PARTS[part].length);
    at += PARTS[part].length;
  }
  const text = `${parts.year}-${parts.month}-${parts.day}`;
  const date = new Date(`${text}T00:00:00Z`);
  const exists = !Number.isNaN(date.getTime()) && date.toISOString().startsWith(text);
  return exists && Number(parts.year) >= 1900 ? text : undefined;
}

export function writeDate(text: string | undefined, order: readonly Part[]): string {
  const [year = '', month = '', day = ''] = text?.split('-') ?? [];
  return order.map((part) => ({ day, month, year })[part]).join('');
}
