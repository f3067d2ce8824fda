type Parameters = Record<string, unknown>;

const MAX_PARAMETERS = 25;
const MAX_STRING_LENGTH = 100;
const VALID_NAME = /^(?!firebase_|google_|ga_)[a-z]\w{0,39}$/i;

const isValidValue = (value: unknown) =>
  value === null || typeof value === 'string' || typeof value === 'boolean' || Number.isFinite(value);

/**
 * Splits an event's parameters into those that Firebase Analytics accepts and the rest. Overlong strings are
 * truncated.
 */
export function splitFirebaseParameters(parameters: Parameters): {
  params: Parameters;
  skippedParams: Parameters;
} {
  const params: Parameters = {};
  const skippedParams: Parameters = {};
  let count = 0;
  for (const [name, value] of Object.entries(parameters)) {
    if (count < MAX_PARAMETERS && VALID_NAME.test(name) && isValidValue(value)) {
      params[name] = typeof value === 'string' ? value.slice(0, MAX_STRING_LENGTH) : value;
      count++;
    } else {
      skippedParams[name] = value;
    }
  }
  return { params, skippedParams };
}
