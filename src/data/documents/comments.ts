import type { CommentInput } from '../schema';
import type { Comment as CommentRecord, Connection, Payload } from '../types';
import { Comment, PageInfo, UserError } from './fragments';
import { gql } from './gql';

export const CommentCreate = gql<{ commentCreate: Payload<CommentRecord> | null }, { input: CommentInput }>(
  `
  mutation CommentCreate($input: CommentInput!) {
    commentCreate(input: $input) { __typename id node { ...Comment } userErrors { ...UserError } }
  }`,
  Comment,
  UserError,
);

export const CommentDelete = gql<{ commentDelete: Payload<CommentRecord> | null }, { id: string }>(
  `
  mutation CommentDelete($id: ID!) {
    commentDelete(id: $id) { __typename id node { ...Comment } userErrors { ...UserError } }
  }`,
  Comment,
  UserError,
);

export interface CommentsResponse {
  getSpaceByID: Payload<{ id: string; comments: Connection<CommentRecord> }> | null;
}

export const Comments = gql<CommentsResponse, { id: string; first?: number; after?: string }>(
  `
  query Comments($id: ID!, $first: Int, $after: String) {
    getSpaceByID(id: $id) {
      id
      node {
        id
        comments(first: $first, after: $after) {
          edges { cursor node { ...Comment } } pageInfo { ...PageInfo } totalCount
        }
      }
      userErrors { ...UserError }
    }
  }`,
  Comment,
  PageInfo,
  UserError,
);
