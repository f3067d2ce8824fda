import type { PlaceFilters } from '../schema';
import type { Connection, PlaceWithPreview, SpaceMin as SpaceMinRecord } from '../types';
import { Place, SpaceMin } from './fragments';
import { gql } from './gql';

export const Places = gql<{ getPlaces: Connection<PlaceWithPreview> | null }, { filters: PlaceFilters }>(
  `
  query Places($filters: PlaceFilters!) {
    getPlaces(filters: $filters) {
      edges {
        __typename cursor
        node { ...Place spaces(first: 1) { edges { cursor node { trailerPlaybackID } } totalCount } }
      }
      pageInfo { hasPreviousPage hasNextPage }
    }
  }`,
  Place,
);

export interface PlaceResponse {
  getPlace: { name: string; spaces: Connection<SpaceMinRecord> } | null;
}

export const getPlace = gql<PlaceResponse, { id: string; first: number; after: string }>(
  `
  query Place($id: ID!, $first: Int!, $after: String!) {
    getPlace(id: $id) {
      __typename name
      spaces(first: $first, after: $after) {
        edges { cursor node { ...SpaceMin } } pageInfo { hasPreviousPage hasNextPage }
      }
    }
  }`,
  SpaceMin,
);
