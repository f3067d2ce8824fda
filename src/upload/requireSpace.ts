import type { Payload } from '#/data/types';

/** The service did not accept the space of a capture. The message says why, for the user. */
export class SpaceRefusal extends Error {}

/** Throws a `SpaceRefusal` unless the response holds the new space. */
export function requireSpace(payload: Payload<unknown> | null | undefined): void {
  const [error] = payload?.userErrors ?? [];
  if (error || !payload?.node) {
    throw new SpaceRefusal(error?.message ?? 'This capture was not accepted. Check its name and place.');
  }
}
