/** Asserts that a value is neither null nor undefined. */
export function nonNull<T>(value: T, message = 'Expected a value'): NonNullable<T> {
  if (value === null || value === undefined) throw new Error(message);
  return value;
}
