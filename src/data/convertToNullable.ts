/** Turns the empty record of a query that has not answered yet into null. */
export function convertToNullable<T>(value: T): T | null {
  const isEmpty = typeof value === 'object' && value !== null && Object.keys(value).length === 0;
  return isEmpty ? null : value;
}
