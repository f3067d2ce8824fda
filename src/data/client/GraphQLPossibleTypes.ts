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

/** The abstract types of the schema, in the form in which a service describes itself. */
export const GraphQLPossibleTypes = {
  __schema: {
    types: TABLE.map(([kind, name, possibleTypes]) => ({
      kind,
      name,
      possibleTypes: possibleTypes.map((type) => ({ name: type })),
    })),
  },
};

/** The same in the form in which the cache takes it. */
export const possibleTypes: PossibleTypesMap = Object.fromEntries(
  GraphQLPossibleTypes.__schema.types.map((type) => [type.name, type.possibleTypes.map(({ name }) => name)]),
);
