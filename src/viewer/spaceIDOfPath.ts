import { decodeShortIdToUuid, SHORT_ID_REGEX } from '#/data/spaces/shortIds';

/** The only layer that the page hosts. */
export const LAYER_NAME = 'Composer';

const SPACE_PATH = new RegExp(`^/space/([\\w-]+)(?:/${LAYER_NAME})?/?$`);

/** The id of the space that a viewer path names; undefined for a malformed path or another layer. */
export function spaceIDOfPath(path: string): string | undefined {
  const shortID = /^\/s\/([^/]+)\/?$/.exec(path)?.[1];
  if (shortID === undefined) return SPACE_PATH.exec(path)?.[1];
  return SHORT_ID_REGEX.test(shortID) ? decodeShortIdToUuid(shortID) : undefined;
}
