import type { SpaceFeedFilters } from '../schema';
import type { Connection, SpaceMin as SpaceMinRecord } from '../types';
import { SpaceMin } from './fragments';
import { gql } from './gql';

export interface FeedVersions {
  /** The version of the cached pages. */
  version: string | null;
  /** The latest version on the service. */
  latestVersion: string | null;
}

export interface SpaceFeedResponse {
  getSpaceFeed: (Connection<SpaceMinRecord> & FeedVersions) | null;
}

export type SpaceFeedVariables = { filters: SpaceFeedFilters };

export const SpaceFeed = gql<SpaceFeedResponse, SpaceFeedVariables>(
  `
  query SpaceFeed($filters: SpaceFeedFilters!) {
    getSpaceFeed(filters: $filters) {
      edges { cursor node { ...SpaceMin } } pageInfo { hasPreviousPage hasNextPage } version latestVersion
    }
  }`,
  SpaceMin,
);

export const SpaceFeedLatestVersion = gql<{ getSpaceFeed: FeedVersions | null }, SpaceFeedVariables>(`
  query SpaceFeedLatestVersion($filters: SpaceFeedFilters!) {
    getSpaceFeed(filters: $filters) { version latestVersion }
  }
`);
