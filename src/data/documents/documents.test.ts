import { readFileSync } from 'node:fs';
import {
  buildSchema,
  type DocumentNode,
  Kind,
  NoUnusedFragmentsRule,
  specifiedRules,
  validate,
} from 'graphql';
import { expect, test } from 'vitest';
import * as feed from './feed';
import { gql } from './gql';
import * as notifications from './notifications';
import * as Query from './Query';

const schema = buildSchema(readFileSync(new URL('../../../service/schema.graphql', import.meta.url), 'utf8'));
const fragmentRules = specifiedRules.filter((rule) => rule !== NoUnusedFragmentsRule);
const documents = Object.entries({ ...Query, ...feed, ...notifications } as Record<string, DocumentNode>);

test.each(documents)('%s fits the schema of the service', (_, document) => {
  const isOperation = document.definitions[0]?.kind === Kind.OPERATION_DEFINITION;
  const errors = validate(schema, document, isOperation ? specifiedRules : fragmentRules);
  expect(errors.map((error) => error.message)).toEqual([]);
});

test('a response type that differs from the schema does not compile', () => {
  gql<{ getSpaceByID: { node: { name: string | null } | null } | null }>('');
  // @ts-expect-error
  gql<{ getSpaceByID: { node: { title: string | null } | null } | null }>('');
  // @ts-expect-error
  gql<{ __typename: 'Space'; exploreCount: string }>('');
  // @ts-expect-error
  gql<{ __typename: 'Space'; privacy: 'PUBLIC' }>('');
});
