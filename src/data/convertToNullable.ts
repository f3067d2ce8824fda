/** Converts the empty object of a pending query to null. */
export function convertToNullable<T>(value: T): T | null {
  const isEmpty = typeof value === 'object' && value !== null && Object.keys(value).length === 0;
  return isEmpty ? null : value;
}
