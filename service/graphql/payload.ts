import { invalid } from '../errors';

const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i;

/** A successful mutation payload. `userErrors` must be null: the app treats [] as a failure. */
export const payload = <T extends { id: string }>(node: T) => ({ id: node.id, node, userErrors: null });

/** A mutation payload for an error that the user can correct. */
export const userError = (field: string, message: string) => ({
  id: null,
  node: null,
  userErrors: [{ field, message }],
});

/** Validates a client-generated ID. */
export function requireUuid(id: string): void {
  if (!UUID.test(id)) throw invalid(`"${id.slice(0, 50)}" is not a UUID.`);
}
