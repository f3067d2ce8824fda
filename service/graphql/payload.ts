import { invalid } from '../errors';

const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i;

/** What a mutation answers when it went through. The app takes an empty list of errors for an error. */
export const payload = <T extends { id: string }>(node: T) => ({ id: node.id, node, userErrors: null });

/** What a mutation answers when the person can mend something and try again. */
export const refused = (field: string, message: string) => ({
  id: null,
  node: null,
  userErrors: [{ field, message }],
});

/** The app makes the ids of new records itself. */
export function requireUuid(id: string): void {
  if (!UUID.test(id)) throw invalid(`"${id.slice(0, 50)}" is no UUID.`);
}
