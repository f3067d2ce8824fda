import { NetworkStatus } from '@apollo/client';
import type { ReactNode } from 'react';
import {
  SearchTagSpaces,
  SearchTags,
  type SearchTagsVariables,
  SuggestTags,
  type TagWithSpaces,
} from '../documents/tags';
import { FollowSuggestions, UserSearch } from '../documents/users';
import type { PageFilters, TextFilters } from '../inputs';
import type { Connection, SpaceMin, TagWithPreview, User } from '../types';
import { afterInFilters, afterOnTop, nodesOf, pagingThrough } from './connections';
import { type Feed, useFeed } from './FeedQuery';

export interface SearchResult<T> extends Omit<Feed<unknown>, 'data'> {
  dataList: T[];
}

interface SearchProps<Result> {
  searchText: string;
  first?: number;
  children: (result: Result) => ReactNode;
}

// An empty text never asks the service.
const searchPolicy = (text: string) => (text ? 'cache-and-network' : 'cache-only');

const tagPaging = pagingThrough(
  (held: { searchTags: Connection<TagWithPreview> | null }) => held.searchTags,
  afterInFilters<SearchTagsVariables>,
);

export function HashTagSearchQuery({
  searchText,
  first = 10,
  children,
}: SearchProps<SearchResult<TagWithPreview>>): ReactNode {
  const { data, ...feed } = useFeed({
    ...tagPaging,
    query: SearchTags,
    variables: { filters: { text: searchText, first }, first: 1 },
    fetchPolicy: searchPolicy(searchText),
  });
  return children({ ...feed, dataList: nodesOf(data?.searchTags) });
}

type TagSpaces = { searchTags: Connection<TagWithSpaces> | null };
const firstTagSpaces = (held: TagSpaces) => held.searchTags?.edges[0]?.node.tagSpaces;
const tagSpacesPaging = pagingThrough(firstTagSpaces, afterOnTop<SearchTagsVariables>);

/** The spaces of the tag that fits the text best. */
export function HashTagSpacesSearchQuery({
  searchText,
  first = 10,
  children,
}: SearchProps<Omit<Feed<unknown>, 'data'> & { spaces: SpaceMin[] }>): ReactNode {
  const { data, ...feed } = useFeed({
    ...tagSpacesPaging,
    query: SearchTagSpaces,
    variables: { filters: { text: searchText, first: 1 }, first },
    fetchPolicy: searchPolicy(searchText),
  });
  return children({ ...feed, spaces: nodesOf(data && firstTagSpaces(data)) });
}

const userPaging = pagingThrough(
  (held: { userSearch: Connection<User> | null }) => held.userSearch,
  afterInFilters<{ filters: TextFilters }>,
);

export function UserSearchQuery({ searchText, first, children }: SearchProps<SearchResult<User>>): ReactNode {
  const { data, ...feed } = useFeed({
    ...userPaging,
    query: UserSearch,
    variables: { filters: { text: searchText, first: first || 10 } },
    fetchPolicy: searchText ? undefined : 'cache-only',
  });
  return children({ ...feed, dataList: nodesOf(data?.userSearch) });
}

export interface SuggestionsResult<T> extends SearchResult<T> {
  /** A further page is on its way; `loading` tells only of the rest. */
  fetching: boolean;
}

interface SuggestionsProps<T> {
  children: (result: SuggestionsResult<T>) => ReactNode;
}

const SUGGESTIONS = { filters: { first: 10 } };

/** Tells the fetch of a page apart from other loading. */
export function splitLoading(feed: Pick<Feed<unknown>, 'networkStatus' | 'loading'>) {
  const fetching = feed.networkStatus === NetworkStatus.fetchMore;
  return { fetching, loading: feed.loading && !fetching };
}

const tagSuggestionsPaging = pagingThrough(
  (held: { suggestTags: Connection<TagWithPreview> | null }) => held.suggestTags,
  afterInFilters<{ filters: PageFilters }>,
);

export function HashTagSuggestionsQuery({ children }: SuggestionsProps<TagWithPreview>): ReactNode {
  const { data, ...feed } = useFeed({
    ...tagSuggestionsPaging,
    query: SuggestTags,
    variables: SUGGESTIONS,
    fetchPolicy: 'cache-and-network',
  });
  return children({ ...feed, ...splitLoading(feed), dataList: nodesOf(data?.suggestTags) });
}

const followSuggestionsPaging = pagingThrough(
  (held: { getFollowSuggestions: Connection<User> | null }) => held.getFollowSuggestions,
  afterInFilters<{ filters: PageFilters }>,
);

export function FollowSuggestionsQuery({ children }: SuggestionsProps<User>): ReactNode {
  const { data, ...feed } = useFeed({
    ...followSuggestionsPaging,
    query: FollowSuggestions,
    variables: SUGGESTIONS,
    fetchPolicy: 'cache-and-network',
  });
  return children({ ...feed, ...splitLoading(feed), dataList: nodesOf(data?.getFollowSuggestions) });
}
