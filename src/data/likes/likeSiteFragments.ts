import { type Fragment, gql } from '../documents/gql';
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

function makerOf(template: string): (typeName: TypeName) => Fragment<LikeState> {
  const made = new Map<TypeName, Fragment<LikeState>>();
  return (typeName) => {
    const fragment = made.get(typeName) ?? gql<LikeState>(template.replace(TYPE_NAME, typeName));
    made.set(typeName, fragment);
    return fragment;
  };
}

/** The like state of a record. A cache that holds no likes of the record itself cannot give it. */
export const makeLikeSiteFragment = makerOf(likeSiteFragmentTemplate);

/** The like state without the likes. */
export const makeLikeSiteMinFragment = makerOf(likeSiteMinFragmentTemplate);
