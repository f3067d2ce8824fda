import type { LikeInput } from '../schema';
import type { Like as LikeRecord, Payload } from '../types';
import { Like, UserError } from './fragments';
import { gql } from './gql';

export const LikeCreate = gql<{ likeCreate: Payload<LikeRecord> | null }, { input?: LikeInput }>(
  `
  mutation LikeCreate($input: LikeInput) {
    likeCreate(input: $input) { id node { ...Like } userErrors { ...UserError } }
  }`,
  Like,
  UserError,
);

export const LikeDelete = gql<{ likeDelete: Payload<LikeRecord> | null }, { id: string }>(
  `
  mutation LikeDelete($id: ID!) {
    likeDelete(id: $id) { id node { ...Like } userErrors { ...UserError } }
  }`,
  Like,
  UserError,
);
