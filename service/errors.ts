/** A request that the caller may not make, or that makes no sense. The message is shown to the caller. */
export class Refusal extends Error {
  constructor(
    readonly kind: 'VALIDATION' | 'AUTHORIZATION',
    message: string,
  ) {
    super(message);
  }
}

export const invalid = (message: string): Refusal => new Refusal('VALIDATION', message);
export const forbidden = (message: string): Refusal => new Refusal('AUTHORIZATION', message);
