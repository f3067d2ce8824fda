import { OxlError } from './OxlError';

/** An answer outside 200 to 299. */
export class HttpError extends OxlError {
  override name = 'HttpError';
  readonly status: number;
  readonly statusText: string;

  constructor({ status, statusText }: { status: number; statusText: string }, context?: object) {
    super('HttpError', { statusText, status, ...context });
    this.status = status;
    this.statusText = statusText;
  }
}
