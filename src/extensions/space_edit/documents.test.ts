import { readFileSync } from 'node:fs';
import { buildSchema, validate } from 'graphql';
import { expect, test } from 'vitest';
import { CropDocuments, TrailerDocuments } from './documents';

test("the documents fit the service's schema", () => {
  const schema = buildSchema(readFileSync('service/schema.graphql', 'utf8'));
  const documents = [...Object.values(CropDocuments), ...Object.values(TrailerDocuments)];
  expect(documents.flatMap((document) => validate(schema, document))).toEqual([]);
});
