import type { ReactNode } from 'react';
import { getPlace, type PlaceReply, Places } from '../documents/places';
import type { TextFilters } from '../inputs';
import type { Connection, PlaceWithPreview, SpaceMin } from '../types';
import { afterInFilters, afterOnTop, nodesOf, pagingThrough } from './connections';
import { type Feed, useFeed } from './FeedQuery';
import { splitLoading } from './searches';

type Result = Pick<Feed<unknown>, 'error' | 'loading' | 'fetchMore' | 'refetch'> & { fetching: boolean };

const placesPaging = pagingThrough(
  (held: { getPlaces: Connection<PlaceWithPreview> | null }) => held.getPlaces,
  afterInFilters<{ filters: TextFilters }>,
);

interface PlacesProps {
  text: string;
  children?: (result: Result & { places: PlaceWithPreview[] }) => ReactNode;
}

/** Places by name. Without a child it only fills the cache. */
export function PlacesContainer({ text, children }: PlacesProps): ReactNode {
  const { data, ...feed } = useFeed({
    ...placesPaging,
    query: Places,
    variables: { filters: { text } },
    fetchPolicy: text ? 'cache-and-network' : 'cache-first',
  });
  const { error, fetchMore, refetch } = feed;
  const places = nodesOf(data?.getPlaces);
  return children?.({ error, fetchMore, refetch, ...splitLoading(feed), places }) ?? null;
}

const placePaging = pagingThrough(
  (held: PlaceReply) => held.getPlace?.spaces,
  afterOnTop<{ id: string; first: number; after: string }>,
);

interface PlaceProps {
  id: string;
  first?: number;
  after?: string;
  children: (result: Result & { networkStatus: number; name: string; spaces: SpaceMin[] }) => ReactNode;
}

/** The spaces of one place. */
export function PlaceContainer({ id, first = 20, after = '', children }: PlaceProps): ReactNode {
  const { data, ...feed } = useFeed({ ...placePaging, query: getPlace, variables: { id, first, after } });
  const { error, fetchMore, refetch, networkStatus } = feed;
  return children({
    error,
    fetchMore,
    refetch,
    networkStatus,
    ...splitLoading(feed),
    name: data?.getPlace?.name ?? '',
    spaces: nodesOf(data?.getPlace?.spaces),
  });
}
