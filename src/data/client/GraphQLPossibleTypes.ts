import type { PossibleTypesMap } from '@apollo/client';
import { GraphQLPossibleTypes } from '../schema';

/** @public */
export { GraphQLPossibleTypes };

/** The same types in the cache's `possibleTypes` format. */
export const possibleTypes: PossibleTypesMap = Object.fromEntries(
  GraphQLPossibleTypes.__schema.types.map((type) => [type.name, type.possibleTypes.map(({ name }) => name)]),
);
