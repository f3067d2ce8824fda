import { inspect } from '../logging/inspect';

/** Base class of all runtime errors. */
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
