import { inspect } from '../logging/inspect';

/** The base of the runtime's errors. */
export class OxlError extends Error {
  // A text of its own: a production build renames classes.
  override name = 'OxlError';

  constructor(
    message: string,
    readonly context?: object,
  ) {
    super(context ? `${message}:${inspect(context)}` : message);
  }
}
