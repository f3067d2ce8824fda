import {
  type DocumentNode,
  defaultFieldResolver,
  GraphQLError,
  type GraphQLField,
  type GraphQLResolveInfo,
  isNonNullType,
  Kind,
  type SelectionSetNode,
  visit,
} from 'graphql';
import type { Context } from './Context';

/** Costs, in fields. A query can repeat a long string, a lookup or a failing resolver as easily as an ID. */
const CHARACTERS_PER_FIELD = 256;
const INPUT_CHARACTERS_PER_FIELD = 16;
const QUERY_COST = 50;
const ERROR_COST = 250;
/** A root field may scan a table or write to the database. The app sends one at a time. */
const ROOT_FIELD_COST = 10_000;
/** The app needs no aliases, and the response repeats each one's text for every object. */
const ALIAS_COST = 4;

const MAX_FIELD_REPEATS = 100;

/**
 * Makes a field charge the request's budget. An object pays for its whole selection before any of it runs,
 * which also covers `__typename`. Over budget, fields resolve to null so that execution unwinds quickly.
 */
export function meter(field: GraphQLField<unknown, Context>): void {
  const resolve = field.resolve ?? defaultFieldResolver;
  const isNullable = !isNonNullType(field.type);
  field.resolve = (source, args, context, info) => {
    if (!context.isOverBudget) context.chargeFields(sizeOf(args) + (info.path.prev ? 0 : ROOT_FIELD_COST));
    if (context.isOverBudget && isNullable) return null;
    const { reads } = context.store;
    const { queries, characters } = reads;
    let value: unknown;
    try {
      value = resolve(source, args, context, info);
    } catch (error) {
      context.chargeFields(ERROR_COST);
      throw error;
    }
    // A mutation has committed by now, so its own reads must not turn it into an error.
    if (info.parentType.name !== 'Mutation') {
      const text = (reads.characters - characters) / CHARACTERS_PER_FIELD;
      context.chargeFields((reads.queries - queries) * QUERY_COST + text);
    }
    context.chargeFields(costOf(value, info));
    return context.isOverBudget && isNullable ? null : value;
  };
}

/** The cost of a field's arguments, which are evaluated again for every object. */
function sizeOf(value: unknown): number {
  if (typeof value === 'string') return value.length / INPUT_CHARACTERS_PER_FIELD;
  if (typeof value !== 'object' || value === null) return 0;
  let size = Array.isArray(value) ? value.length : 0;
  for (const item of Object.values(value)) size += sizeOf(item);
  return size;
}

function costOf(value: unknown, { fieldNodes, fragments }: GraphQLResolveInfo): number {
  if (typeof value === 'string') return Math.floor(value.length / CHARACTERS_PER_FIELD);
  if (typeof value !== 'object' || value === null) return 0;
  let width = 0;
  for (const { selectionSet } of fieldNodes) width += widthOf(selectionSet, fragments);
  return Array.isArray(value) ? value.length * width : width;
}

const widths = new WeakMap<SelectionSetNode, number>();

/** The cost of the fields directly in a selection set, with fragments expanded. */
function widthOf(set: SelectionSetNode | undefined, fragments: GraphQLResolveInfo['fragments']): number {
  if (!set) return 0;
  let width = widths.get(set);
  if (width === undefined) {
    width = 0;
    for (const selection of set.selections) {
      if (selection.kind === Kind.FIELD) {
        const { alias } = selection;
        width += alias ? ALIAS_COST + alias.value.length / INPUT_CHARACTERS_PER_FIELD : 1;
      } else {
        const fragment =
          selection.kind === Kind.INLINE_FRAGMENT ? selection : fragments[selection.name.value];
        width += widthOf(fragment?.selectionSet, fragments);
      }
    }
    // Nested fragment spreads grow exponentially; Infinity times an empty list would be NaN.
    width = Math.min(width, Number.MAX_SAFE_INTEGER);
    widths.set(set, width);
  }
  return width;
}

/** Must run before validation, which compares every pair of fields that share a response name. */
export function rejectRepeatedFields(document: DocumentNode): void {
  const counts = new Map<string, number>();
  visit(document, {
    Field({ alias, name }) {
      const key = (alias ?? name).value;
      const count = (counts.get(key) ?? 0) + 1;
      if (count > MAX_FIELD_REPEATS) throw new GraphQLError(`The query repeats "${key}" too often.`);
      counts.set(key, count);
    },
  });
}
