/** An unauthorized or invalid request. The message is shown to the client. */
export class RequestError extends Error {
  constructor(
    readonly kind: 'VALIDATION' | 'AUTHORIZATION',
    message: string,
  ) {
    super(message);
  }
}

export const invalid = (message: string): RequestError => new RequestError('VALIDATION', message);
export const forbidden = (message: string): RequestError => new RequestError('AUTHORIZATION', message);
