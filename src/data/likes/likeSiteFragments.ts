import { type Fragment, gql } from '../documents/gql';
import type { LikeSite } from '../types';

const TYPE_NAME = '%TYPENAME%';

/** @public */
export const likeSiteFragmentTemplate = `
  fragment LikeSiteFragment on ${TYPE_NAME} {
    __typename myLikeID likes { totalCount edges { cursor node { __typename id createdAt } } }
  }`;

/** @public */
export const likeSiteMinFragmentTemplate = `
  fragment LikeSiteFragment on ${TYPE_NAME} { __typename myLikeID likes { totalCount } }`;

type TypeName = LikeSite['__typename'];
type LikeState = Omit<LikeSite, 'id'>;

function createFragmentFactory(template: string): (typeName: TypeName) => Fragment<LikeState> {
  const fragments = new Map<TypeName, Fragment<LikeState>>();
  return (typeName) => {
    const fragment = fragments.get(typeName) ?? gql<LikeState>(template.replace(TYPE_NAME, typeName));
    fragments.set(typeName, fragment);
    return fragment;
  };
}

/** A record's like state. Only readable if the record's like edges are cached. */
export const makeLikeSiteFragment = createFragmentFactory(likeSiteFragmentTemplate);

/** The like state without the like edges. */
export const makeLikeSiteMinFragment = createFragmentFactory(likeSiteMinFragmentTemplate);
