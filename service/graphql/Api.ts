import { readFileSync } from 'node:fs';
import {
  buildSchema,
  type DocumentNode,
  execute,
  GraphQLError,
  type GraphQLFieldResolver,
  isIntrospectionType,
  isObjectType,
  NoSchemaIntrospectionCustomRule,
  parse,
  specifiedRules,
  validate,
} from 'graphql';
import { RequestError } from '../errors';
import { isRecord, type Json } from '../http/body';
import type { RemoveAccount } from '../identity/removeAccount';
import type { NoteMedia } from '../objects/NoteMedia';
import type { Processing } from '../processing/Processing';
import type { FeedRanking } from '../store/FeedRanking';
import type { Context, Resolver, Resolvers } from './Context';
import { meter, rejectRepeatedFields } from './cost';
import { discoveryResolvers } from './discovery';
import { feedResolvers } from './feeds';
import { mapResolvers } from './maps';
import { noteResolvers } from './notes';
import { notificationResolvers } from './notifications';
import { registrationCodeResolvers } from './registrationCodes';
import { socialResolvers } from './social';
import { spaceResolvers } from './spaces';
import { userResolvers } from './users';

export interface ApiError {
  message: string;
  errorType: 'VALIDATION' | 'AUTHORIZATION' | 'INTERNAL';
  errorMessage?: string;
  locations?: unknown;
  path?: unknown;
}

export interface ApiResponse {
  data?: unknown;
  errors?: ApiError[];
}

/** More than the app has. Anybody can fill the cache, with documents that take 600 KB each. */
const DOCUMENT_CACHE_SIZE = 100;
/** Validation is quadratic in the tokens, and every error scans the query for its line number. */
const MAX_QUERY_LENGTH = 20_000;
const MAX_TOKENS = 2000;
/** Introspection is off because its resolvers cannot be metered. */
const RULES = [...specifiedRules, NoSchemaIntrospectionCustomRule];

/** Executes GraphQL operations. Parsed and validated documents are cached, since the app has few. */
export class Api {
  private readonly schema = buildSchema(readFileSync(new URL('../schema.graphql', import.meta.url), 'utf8'));
  private readonly documents = new Map<string, DocumentNode>();

  constructor(
    processing: Processing,
    ranking: FeedRanking,
    noteMedia: NoteMedia,
    removeAccount: RemoveAccount,
    onRightsLost: () => void,
    private readonly log: (line: string) => void,
  ) {
    this.addResolvers([
      discoveryResolvers,
      feedResolvers(ranking),
      mapResolvers,
      noteResolvers(noteMedia),
      notificationResolvers,
      registrationCodeResolvers(processing),
      socialResolvers,
      spaceResolvers(processing, onRightsLost),
      userResolvers(removeAccount),
    ]);
    for (const type of Object.values(this.schema.getTypeMap())) {
      if (isObjectType(type) && !isIntrospectionType(type)) Object.values(type.getFields()).forEach(meter);
    }
  }

  async execute(request: Json, context: Context): Promise<ApiResponse> {
    const { query, variables, operationName } = request;
    const { document, errors: documentErrors } = this.parseDocument(typeof query === 'string' ? query : '');
    if (!document) return { errors: documentErrors?.map((error) => this.formatError(error)) };

    const { data, errors } = await execute({
      schema: this.schema,
      document,
      operationName: typeof operationName === 'string' ? operationName : undefined,
      variableValues: isRecord(variables) ? variables : {},
      contextValue: context,
      // Each error prints the whole variable.
      options: { maxCoercionErrors: 1 },
    });
    if (context.isOverBudget) {
      return { data: null, errors: [{ message: 'The query is too expensive.', errorType: 'VALIDATION' }] };
    }
    return errors ? { data, errors: errors.map((error) => this.formatError(error)) } : { data };
  }

  private parseDocument(query: string): { document?: DocumentNode; errors?: readonly GraphQLError[] } {
    const cached = this.documents.get(query);
    if (cached) return { document: cached };
    if (query.length > MAX_QUERY_LENGTH) return { errors: [new GraphQLError('The query is too long.')] };
    let document: DocumentNode;
    try {
      document = parse(query, { maxTokens: MAX_TOKENS });
      rejectRepeatedFields(document);
    } catch (error) {
      return { errors: [error as GraphQLError] };
    }
    const errors = validate(this.schema, document, RULES);
    if (errors.length > 0) return { errors };
    if (this.documents.size >= DOCUMENT_CACHE_SIZE) this.documents.clear();
    this.documents.set(query, document);
    return { document };
  }

  /** The app expects `errorType` at the top level of each error. */
  private formatError(error: GraphQLError): ApiError {
    const { message, locations, path, originalError } = error;
    if (originalError instanceof RequestError)
      return { message, errorType: originalError.kind, locations, path };
    if (!originalError || originalError instanceof GraphQLError) {
      return { message, errorType: 'VALIDATION', locations, path };
    }
    this.log(originalError.stack ?? originalError.message);
    const reason = 'Internal error.';
    return { message: reason, errorMessage: reason, errorType: 'INTERNAL', locations, path };
  }

  private addResolvers(all: Resolvers[]): void {
    for (const [typeName, fields] of all.flatMap((resolvers) => Object.entries(resolvers))) {
      const type = this.schema.getType(typeName);
      if (!isObjectType(type)) throw new Error(`The schema has no type ${typeName}.`);
      for (const [name, resolve] of Object.entries(fields)) {
        const field = type.getFields()[name];
        if (!field) throw new Error(`The schema has no field ${typeName}.${name}.`);
        field.resolve = (typeName === 'Mutation'
          ? inTransaction(resolve)
          : resolve) as unknown as GraphQLFieldResolver<unknown, Context>;
      }
    }
  }
}

/** Rolls back a mutation that throws. */
const inTransaction =
  (resolve: Resolver): Resolver =>
  (source, args, context) =>
    context.store.transaction(() => resolve(source, args, context));
