import type { ApolloCache } from '@apollo/client';
import { readRecord, writeRecord } from '../client/records';
import type { Like, LikeSite, Payload } from '../types';
import { makeLikeSiteFragment, makeLikeSiteMinFragment } from './likeSiteFragments';
import { OPTIMISTIC_LIKE_ID, OPTIMISTIC_UNLIKE_ID } from './optimisticLikeIDs';

type State = Pick<LikeSite, 'myLikeID' | 'likes'>;
type CreateReply = { likeCreate: Pick<Payload<Like>, 'id' | 'node'> };
type DeleteReply = { likeDelete: Pick<Payload<Like>, 'id'> };

/** The liked record after a like. One that is liked already stays as it is. */
export function updateLikeSiteWithLike<Site extends State>(site: Site, { likeCreate }: CreateReply): Site {
  if ((site.myLikeID && site.myLikeID !== OPTIMISTIC_LIKE_ID) || !likeCreate.node) return site;
  const edges = [...(site.likes.edges ?? [])];
  const expected = edges.findIndex((edge) => edge.node.id === OPTIMISTIC_LIKE_ID);
  edges[expected < 0 ? edges.length : expected] = {
    __typename: 'LikeEdge',
    cursor: '',
    node: likeCreate.node,
  };
  return {
    ...site,
    myLikeID: likeCreate.id ?? null,
    likes: { ...site.likes, totalCount: site.likes.totalCount + 1, edges },
  };
}

/** The record after the like has been taken back. One that is not liked stays as it is. */
export function updateSiteWithUnlike<Site extends State>(site: Site, { likeDelete }: DeleteReply): Site {
  if (!site.myLikeID) return site;
  return {
    ...site,
    myLikeID: likeDelete.id === OPTIMISTIC_UNLIKE_ID ? OPTIMISTIC_UNLIKE_ID : null,
    likes: {
      ...site.likes,
      totalCount: site.likes.totalCount - 1,
      edges: (site.likes.edges ?? []).filter((edge) => edge.node.id !== site.myLikeID),
    },
  };
}

/** Updates a record's like state, starting from the cache or else from the view's data. */
export function editLikeSite(
  cache: ApolloCache,
  shown: LikeSite,
  edit: <S extends State>(site: S) => S,
): void {
  const { __typename: type, id } = shown;
  const cacheID = `${type}:${id}`;
  const full = makeLikeSiteFragment(type);
  const held = readRecord(cache, cacheID, full) ?? readRecord(cache, cacheID, makeLikeSiteMinFragment(type));
  const site = held ?? { __typename: type, myLikeID: shown.myLikeID, likes: shown.likes };
  const edited = edit(site);
  if (edited !== site) writeRecord(cache, cacheID, full, edited);
}
