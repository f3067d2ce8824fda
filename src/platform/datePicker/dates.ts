const two = (value: number) => String(value).padStart(2, '0');

/** Formats as "YYYY-MM-DD" in local time. */
export const toText = (date: Date) =>
  `${String(date.getFullYear()).padStart(4, '0')}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;

/** Parses "YYYY-MM-DD"; undefined if invalid. */
export function toDate(text: string | undefined): Date | undefined {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)$/.exec(text ?? '') ?? [];
  if (!year) return undefined;
  const date = new Date(Number(year), Number(month) - 1, Number(day));
  return toText(date) === text ? date : undefined;
}
