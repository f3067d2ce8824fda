import { Comment } from '../documents/fragments';
import { gql } from '../documents/gql';
import type { Comment as CommentRecord, Count, Edge } from '../types';

export const spaceWithComments = gql<{
  __typename: 'Space';
  comments: Count & { edges: Edge<CommentRecord>[] };
}>(
  `fragment mySpace on Space {
    __typename comments { totalCount edges { cursor node { ...Comment } } }
  }`,
  Comment,
);

export const spaceWithCommentCount = gql<{ __typename: 'Space'; comments: Count }>(
  'fragment mySpace2 on Space { __typename comments { totalCount } }',
);
