import { inspect } from '../logging/inspect';

/** The base of the runtime's errors. */
export class OxlError extends Error {
  // Hardcoded because production builds mangle class names.
  override name = 'OxlError';

  constructor(
    message: string,
    readonly context?: object,
  ) {
    super(context ? `${message}:${inspect(context)}` : message);
  }
}
