/** Serializes any value to JSON, with readable forms for errors, sets and cycles. */
export function toJson(value: unknown): string | undefined {
  const ancestors: unknown[] = [];
  return JSON.stringify(value, function (this: unknown, _key, field: unknown) {
    if (typeof field === 'bigint' || field instanceof Error) return String(field);
    if (typeof field !== 'object' || field === null) return field;
    while (ancestors.length > 0 && ancestors.at(-1) !== this) ancestors.pop();
    if (ancestors.includes(field)) return '[circular]';
    const plain = field instanceof Map || field instanceof Set ? [...field] : field;
    ancestors.push(plain);
    return plain;
  });
}

/** Formats any value for a log line. */
export function inspect(value: unknown): string {
  if (typeof value === 'function') return `function ${value.name}`;
  if (typeof value !== 'object' || value === null || value instanceof Error) return String(value);
  try {
    return toJson(value) ?? String(value);
  } catch {
    return Object.prototype.toString.call(value);
  }
}
