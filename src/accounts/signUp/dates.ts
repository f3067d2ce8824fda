const PARTS = { day: 'DD', month: 'MM', year: 'YYYY' } as const;
type Part = keyof typeof PARTS;

/** Returns the order of day, month and year in the locale. */
export function dateOrder(locale?: string): Part[] {
  const types = new Intl.DateTimeFormat(locale).formatToParts(new Date()).map(({ type }) => type);
  const order = types.filter((type): type is Part => type in PARTS);
  return order.length === 3 ? order : ['month', 'day', 'year'];
}

export const getPlaceholders = (order: readonly Part[]): string[] => order.map((part) => PARTS[part]);

/** Parses eight digits in the given order to "YYYY-MM-DD". Returns undefined for an invalid date. */
export function parseDateDigits(digits: string, order: readonly Part[]): string | undefined {
  let offset = 0;
  const parts = { day: '', month: '', year: '' };
  for (const part of order) {
    parts[part] = digits.slice(offset, offset + PARTS[part].length);
    offset += PARTS[part].length;
  }
  const isoDate = `${parts.year}-${parts.month}-${parts.day}`;
  const date = new Date(`${isoDate}T00:00:00Z`);
  const exists = !Number.isNaN(date.getTime()) && date.toISOString().startsWith(isoDate);
  return exists && Number(parts.year) >= 1900 ? isoDate : undefined;
}

export function formatDateDigits(isoDate: string | undefined, order: readonly Part[]): string {
  const [year = '', month = '', day = ''] = isoDate?.split('-') ?? [];
  return order.map((part) => ({ day, month, year })[part]).join('');
}
