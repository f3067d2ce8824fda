import type { PageArguments } from '../store/list';
import type { CommentRow, LikeRow, MentionRow } from '../store/rows';
import type { Context } from './Context';

/** Connections shared by several types. */

export interface CommentNode extends CommentRow {
  likeCount: number;
  mentionCount: number;
  myLikeID: string | null;
}

const commentColumns = `c.*,
  (SELECT count(*) FROM likes WHERE objectID = c.id) AS likeCount,
  (SELECT count(*) FROM mentions WHERE objectID = c.id) AS mentionCount,
  (SELECT id FROM likes WHERE objectID = c.id AND creatorID = :viewer) AS myLikeID`;

export const findComment = (context: Context, id: string | null): CommentNode | undefined =>
  context.store.get<CommentNode>(`SELECT ${commentColumns} FROM comments c WHERE c.id = :id`, {
    id,
    viewer: context.viewer,
  });

export const commentsOf = (context: Context, spaceID: string, count: number, args: PageArguments) =>
  context.list<CommentNode>(
    {
      columns: commentColumns,
      from: 'comments c WHERE c.spaceID = :spaceID',
      params: { spaceID },
      order: 'c.createdAt',
      id: 'c.id',
      newestFirst: true,
    },
    args,
    count,
  );

/** Oldest first, as the app adds the viewer's own like at the end. */
export const likesOf = (context: Context, objectID: string, count: number, args: PageArguments) =>
  context.list<LikeRow>(
    {
      columns: 'l.*',
      from: 'likes l WHERE l.objectID = :objectID',
      params: { objectID },
      order: 'l.createdAt',
      id: 'l.id',
      newestFirst: false,
    },
    args,
    count,
  );

export function mentionsOf(context: Context, objectID: string, count: number): MentionRow[] {
  if (count === 0) return [];
  context.chargeRows(count);
  return context.store.all<MentionRow>(
    'SELECT * FROM mentions WHERE objectID = :objectID ORDER BY position',
    {
      objectID,
    },
  );
}
