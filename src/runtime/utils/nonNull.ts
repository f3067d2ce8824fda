/** For values that are there if the program is right. */
export function nonNull<T>(value: T, message = 'Expected a value'): NonNullable<T> {
  if (value === null || value === undefined) throw new Error(message);
  return value;
}
