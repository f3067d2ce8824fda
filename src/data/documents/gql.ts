import type { TypedDocumentNode } from '@apollo/client';
import { type DefinitionNode, type DocumentNode, Kind, parse } from 'graphql';
import type { ObjectTypes } from '../schema';

const nameOf = (definition: DefinitionNode) => ('name' in definition ? definition.name?.value : undefined);

/** A typed fragment document for cache reads and writes. */
export type Fragment<Data> = TypedDocumentNode<Data, Record<string, never>>;

/** Accepts the response types whose fields exist, with the same types, in one type of the schema. */
type FitsSchema<Data> = [Extract<ObjectTypes[keyof ObjectTypes], Data>] extends [never]
  ? 'The schema has no type with these fields.'
  : unknown;

/**
 * Builds a document with its fragments, deduplicated. Operation and fragment names are not globally unique, so each
 * document carries its own. Parsed on first use.
 */
export function gql<
  Data extends FitsSchema<Data>,
  Variables extends Record<string, unknown> = Record<string, never>,
>(source: string, ...fragments: DocumentNode[]): TypedDocumentNode<Data, Variables> {
  let definitions: DefinitionNode[] | undefined;
  return {
    kind: Kind.DOCUMENT,
    get definitions() {
      if (!definitions) {
        const own = parse(source, { noLocation: true }).definitions;
        const byName = new Map(own.map((definition) => [nameOf(definition), definition]));
        for (const definition of fragments.flatMap((fragment) => fragment.definitions)) {
          const name = nameOf(definition);
          if (!byName.has(name)) byName.set(name, definition);
        }
        definitions = [...byName.values()];
      }
      return definitions;
    },
  };
}
