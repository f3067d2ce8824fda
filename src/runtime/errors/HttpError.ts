import { OxlError } from './OxlError';

/** A non-2xx response. */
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
