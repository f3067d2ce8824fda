import type { SubscriptionFilters, SubscriptionInput } from '../schema';
import type { Connection, Payload, Subscription as SubscriptionRecord } from '../types';
import { Subscription, UserError } from './fragments';
import { gql } from './gql';

export const Subscriptions = gql<
  { getSubscriptions: Connection<SubscriptionRecord> | null },
  { filters: SubscriptionFilters }
>(
  `
  query Subscriptions($filters: SubscriptionFilters!) {
    getSubscriptions(filters: $filters) {
      edges { cursor node { ...Subscription } } pageInfo { hasPreviousPage hasNextPage }
    }
  }`,
  Subscription,
);

export const SubscriptionCreate = gql<
  { subscriptionCreate: Payload<SubscriptionRecord> | null },
  { input: SubscriptionInput }
>(
  `
  mutation SubscriptionCreate($input: SubscriptionInput!) {
    subscriptionCreate(input: $input) { node { ...Subscription } userErrors { ...UserError } }
  }`,
  Subscription,
  UserError,
);

export const SubscriptionDelete = gql<
  { subscriptionDelete: Payload<SubscriptionRecord> | null },
  { id: string }
>(
  `
  mutation SubscriptionDelete($id: ID!) {
    subscriptionDelete(id: $id) { node { ...Subscription } userErrors { ...UserError } }
  }`,
  Subscription,
  UserError,
);
