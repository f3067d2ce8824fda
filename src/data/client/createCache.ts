import { InMemoryCache } from '@apollo/client';
import { possibleTypes } from './GraphQLPossibleTypes';

/**
 * Lists have no id of their own. Two documents that select different parts of one list (its total here, its
 * edges there) complete each other; without this the later would wipe out what the earlier brought.
 */
const LISTS = [
  'AnchorPreviewConnection',
  'CommentConnection',
  'LikeConnection',
  'NotificationConnection',
  'PageInfo',
  'PlaceConnection',
  'RegistrationCodeConnection',
  'SpaceConnection',
  'SpatialNoteConnection',
  'SubscriptionConnection',
  'TagConnection',
  'UserConnection',
];

/** An empty cache. It holds each record once, under its type and id. */
export const createCache = () =>
  new InMemoryCache({
    possibleTypes,
    typePolicies: Object.fromEntries(LISTS.map((type) => [type, { merge: true }])),
  });
