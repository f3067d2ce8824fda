import type { ApolloCache } from '@apollo/client';
import { readRecord, writeRecord } from '../client/records';
import type { Like, LikeSite, Payload } from '../types';
import { makeLikeSiteFragment, makeLikeSiteMinFragment } from './likeSiteFragments';
import { OPTIMISTIC_LIKE_ID, OPTIMISTIC_UNLIKE_ID } from './optimisticLikeIDs';

type State = Pick<LikeSite, 'myLikeID' | 'likes'>;
type CreateResponse = { likeCreate: Pick<Payload<Like>, 'id' | 'node'> };
type DeleteResponse = { likeDelete: Pick<Payload<Like>, 'id'> };

/** Returns the record with the like added. An already liked record is returned unchanged. */
export function updateLikeSiteWithLike<Site extends State>(site: Site, { likeCreate }: CreateResponse): Site {
  if ((site.myLikeID && site.myLikeID !== OPTIMISTIC_LIKE_ID) || !likeCreate.node) return site;
  const edges = [...(site.likes.edges ?? [])];
  const optimisticIndex = edges.findIndex((edge) => edge.node.id === OPTIMISTIC_LIKE_ID);
  edges[optimisticIndex < 0 ? edges.length : optimisticIndex] = {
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

/** Returns the record with the like removed. A record that is not liked is returned unchanged. */
export function updateSiteWithUnlike<Site extends State>(site: Site, { likeDelete }: DeleteResponse): Site {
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
  rendered: LikeSite,
  edit: <S extends State>(site: S) => S,
): void {
  const { __typename: type, id } = rendered;
  const cacheID = `${type}:${id}`;
  const full = makeLikeSiteFragment(type);
  const cached =
    readRecord(cache, cacheID, full) ?? readRecord(cache, cacheID, makeLikeSiteMinFragment(type));
  const site = cached ?? { __typename: type, myLikeID: rendered.myLikeID, likes: rendered.likes };
  const edited = edit(site);
  if (edited !== site) writeRecord(cache, cacheID, full, edited);
}
