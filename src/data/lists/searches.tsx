import { NetworkStatus } from '@apollo/client';
import { containerOf } from '../containerOf';
import {
  SearchTagSpaces,
  SearchTags,
  type SearchTagsVariables,
  SuggestTags,
  type TagWithSpaces,
} from '../documents/tags';
import { FollowSuggestions, UserSearch } from '../documents/users';
import type { FollowSuggestionsFilters, TagFilters, UserSearchFilters } from '../schema';
import type { Connection, SpaceMin, TagWithPreview, User } from '../types';
import { createPaging, nodesOf, withFilterCursor, withTopLevelCursor } from './connections';
import { type Feed, useFeed } from './FeedQuery';

export interface SearchResult<T> extends Omit<Feed<unknown>, 'data'> {
  dataList: T[];
}

interface SearchOptions {
  searchText: string;
  first?: number;
}

// An empty search string sends no request.
const searchPolicy = (text: string) => (text ? 'cache-and-network' : 'cache-only');

const tagPaging = createPaging(
  (cached: { searchTags: Connection<TagWithPreview> | null }) => cached.searchTags,
  withFilterCursor<SearchTagsVariables>,
);

function useHashTagSearch({ searchText, first = 10 }: SearchOptions): SearchResult<TagWithPreview> {
  const { data, ...feed } = useFeed({
    ...tagPaging,
    query: SearchTags,
    variables: { filters: { text: searchText, first }, first: 1 },
    fetchPolicy: searchPolicy(searchText),
  });
  return { ...feed, dataList: nodesOf(data?.searchTags) };
}

export const HashTagSearchQuery = containerOf(useHashTagSearch);

type TagSpaces = { searchTags: Connection<TagWithSpaces> | null };
const firstTagSpaces = (cached: TagSpaces) => cached.searchTags?.edges[0]?.node.tagSpaces;
const tagSpacesPaging = createPaging(firstTagSpaces, withTopLevelCursor<SearchTagsVariables>);

/** Loads the spaces of the tag that best matches the search text. */
function useHashTagSpacesSearch({
  searchText,
  first = 10,
}: SearchOptions): Omit<Feed<unknown>, 'data'> & Record<'spaces', SpaceMin[]> {
  const { data, ...feed } = useFeed({
    ...tagSpacesPaging,
    query: SearchTagSpaces,
    variables: { filters: { text: searchText, first: 1 }, first },
    fetchPolicy: searchPolicy(searchText),
  });
  return { ...feed, spaces: nodesOf(data && firstTagSpaces(data)) };
}

export const HashTagSpacesSearchQuery = containerOf(useHashTagSpacesSearch);

const userPaging = createPaging(
  (cached: { userSearch: Connection<User> | null }) => cached.userSearch,
  withFilterCursor<{ filters: UserSearchFilters }>,
);

function useUserSearch({ searchText, first }: SearchOptions): SearchResult<User> {
  const { data, ...feed } = useFeed({
    ...userPaging,
    query: UserSearch,
    variables: { filters: { text: searchText, first: first || 10 } },
    fetchPolicy: searchPolicy(searchText),
  });
  return { ...feed, dataList: nodesOf(data?.userSearch) };
}

export const UserSearchQuery = containerOf(useUserSearch);

export interface SuggestionsResult<T> extends SearchResult<T> {
  /** The next page is loading; `loading` covers all other requests. */
  fetching: boolean;
}

const SUGGESTIONS = { filters: { first: 10 } };

/** Separates page fetches from other loading states. */
export function splitLoading(feed: Pick<Feed<unknown>, 'networkStatus' | 'loading'>) {
  const fetching = feed.networkStatus === NetworkStatus.fetchMore;
  return { fetching, loading: feed.loading && !fetching };
}

const tagSuggestionsPaging = createPaging(
  (cached: { suggestTags: Connection<TagWithPreview> | null }) => cached.suggestTags,
  withFilterCursor<{ filters: TagFilters }>,
);

export function useHashTagSuggestions(): SuggestionsResult<TagWithPreview> {
  const { data, ...feed } = useFeed({
    ...tagSuggestionsPaging,
    query: SuggestTags,
    variables: SUGGESTIONS,
    fetchPolicy: 'cache-and-network',
  });
  return { ...feed, ...splitLoading(feed), dataList: nodesOf(data?.suggestTags) };
}

export const HashTagSuggestionsQuery = containerOf(useHashTagSuggestions);

const followSuggestionsPaging = createPaging(
  (cached: { getFollowSuggestions: Connection<User> | null }) => cached.getFollowSuggestions,
  withFilterCursor<{ filters: FollowSuggestionsFilters }>,
);

export function useFollowSuggestions(): SuggestionsResult<User> {
  const { data, ...feed } = useFeed({
    ...followSuggestionsPaging,
    query: FollowSuggestions,
    variables: SUGGESTIONS,
    fetchPolicy: 'cache-and-network',
  });
  return { ...feed, ...splitLoading(feed), dataList: nodesOf(data?.getFollowSuggestions) };
}

export const FollowSuggestionsQuery = containerOf(useFollowSuggestions);
