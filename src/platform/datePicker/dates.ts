const pad = (value: number) => String(value).padStart(2, '0');

/** Formats as "YYYY-MM-DD" in local time. */
export const formatDate = (date: Date) =>
  `${String(date.getFullYear()).padStart(4, '0')}-${pad(date.getMonth() + 1)}-${pad(date.getDate())}`;

/** Parses "YYYY-MM-DD"; undefined if invalid. */
export function parseDate(text: string | undefined): Date | undefined {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)$/.exec(text ?? '') ?? [];
  if (!year) return undefined;
  const date = new Date(Number(year), Number(month) - 1, Number(day));
  return formatDate(date) === text ? date : undefined;
}
