import type { SpaceRow } from './rows';
import type { Store } from './Store';

/** A space with its counts and viewer-specific fields. */
export interface SpaceNode extends SpaceRow {
  likeCount: number;
  commentCount: number;
  noteCount: number;
  remixCount: number;
  mentionCount: number;
  myLikeID: string | null;
  mySubscriptionID: string | null;
}

/** SQL condition for spaces that appear in public lists and feeds. */
export const IS_PUBLIC = "s.deletedAt IS NULL AND s.privacy = 'PUBLIC' AND s.state = 'SPACE_COMPLETE'";

export const isPublic = ({ deletedAt, privacy, state }: SpaceRow): boolean =>
  deletedAt === null && privacy === 'PUBLIC' && state === 'SPACE_COMPLETE';

export const spaceColumns = `s.*,
  (SELECT count(*) FROM likes WHERE objectID = s.id) AS likeCount,
  (SELECT count(*) FROM comments WHERE spaceID = s.id) AS commentCount,
  (SELECT count(*) FROM notes WHERE spaceID = s.id) AS noteCount,
  (SELECT count(*) FROM mentions WHERE objectID = s.id) AS mentionCount,
  (SELECT count(*) FROM spaces r WHERE r.remixParentID = s.id AND ${IS_PUBLIC.replaceAll('s.', 'r.')})
    AS remixCount,
  (SELECT id FROM likes WHERE objectID = s.id AND creatorID = :viewer) AS myLikeID,
  (SELECT id FROM subscriptions WHERE objectID = s.id AND creatorID = :viewer) AS mySubscriptionID`;

/** Hides the content of a deleted space. Remixes and notifications still refer to its other fields. */
const WITHDRAWN: Partial<Record<keyof SpaceNode, null | 0>> = {
  name: null,
  caption: null,
  pointOfInterest: null,
  latitude: null,
  longitude: null,
  mentionCount: 0,
  commentCount: 0,
  likeCount: 0,
};

/** Returns the space if the viewer may open it. Drafts are visible only to their creator. */
export function findSpace(store: Store, id: string | null, viewer: string): SpaceNode | undefined {
  const space = store.get<SpaceNode>(
    `SELECT ${spaceColumns} FROM spaces s WHERE s.id = :id AND (s.privacy != 'PRIVATE' OR s.creatorID = :viewer)`,
    { id, viewer },
  );
  return space?.deletedAt && space.creatorID !== viewer ? Object.assign(space, WITHDRAWN) : space;
}
