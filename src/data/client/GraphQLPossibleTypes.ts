import type { PossibleTypesMap } from '@apollo/client';

const TABLE: [kind: 'INTERFACE' | 'UNION', name: string, possibleTypes: string[]][] = [
  [
    'INTERFACE',
    'Node',
    [
      'User',
      'Space',
      'Comment',
      'Like',
      'SpatialNote',
      'TagFixture',
      'PointOfInterest',
      'Map',
      'AnchorPreview',
      'Subscription',
      'NodeInfo',
      'RegistrationCode',
    ],
  ],
  ['INTERFACE', 'SubscriptionSite', ['User', 'Space']],
  [
    'INTERFACE',
    'Payload',
    ['SpacePayload', 'CommentPayload', 'LikePayload', 'UserPayload', 'SubscriptionPayload'],
  ],
  ['INTERFACE', 'CommentSite', ['Space']],
  ['INTERFACE', 'LikeSite', ['Space', 'Comment']],
  ['UNION', 'LikeTargetObject', ['Space', 'Comment']],
  ['UNION', 'MentionTargetObject', ['Space', 'Comment', 'SpatialNote']],
  ['UNION', 'CommentTargetObject', ['Space']],
  [
    'UNION',
    'NotificationItem',
    ['User', 'Space', 'Comment', 'Like', 'RegistrationCode', 'SpatialNote', 'Mention'],
  ],
];

/** The schema's abstract types, in introspection format. */
export const GraphQLPossibleTypes = {
  __schema: {
    types: TABLE.map(([kind, name, possibleTypes]) => ({
      kind,
      name,
      possibleTypes: possibleTypes.map((type) => ({ name: type })),
    })),
  },
};

/** The same types in the cache's `possibleTypes` format. */
export const possibleTypes: PossibleTypesMap = Object.fromEntries(
  GraphQLPossibleTypes.__schema.types.map((type) => [type.name, type.possibleTypes.map(({ name }) => name)]),
);
