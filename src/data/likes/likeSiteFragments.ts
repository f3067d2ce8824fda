import { gql } from '../documents/gql';
import type { LikeSite } from '../types';

const TYPE_NAME = '%TYPENAME%';

export const likeSiteFragmentTemplate = `
  fragment LikeSiteFragment on ${TYPE_NAME} {
    __typename myLikeID likes { totalCount edges { cursor node { __typename id createdAt } } }
  }`;

export const likeSiteMinFragmentTemplate = `
  fragment LikeSiteFragment on ${TYPE_NAME} { __typename myLikeID likes { totalCount } }`;

type TypeName = LikeSite['__typename'];
type LikeState = Omit<LikeSite, 'id'>;

/** The like state of a record. A cache that holds no likes of the record itself cannot give it. */
export const makeLikeSiteFragment = (typeName: TypeName) =>
  gql<LikeState>(likeSiteFragmentTemplate.replace(TYPE_NAME, typeName));

/** The like state without the likes. */
export const makeLikeSiteMinFragment = (typeName: TypeName) =>
  gql<LikeState>(likeSiteMinFragmentTemplate.replace(TYPE_NAME, typeName));
