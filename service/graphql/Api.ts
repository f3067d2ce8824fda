import { readFileSync } from 'node:fs';
import {
  buildSchema,
  type DocumentNode,
  execute,
  GraphQLError,
  type GraphQLFieldResolver,
  isObjectType,
  parse,
  validate,
} from 'graphql';
import { Refusal } from '../errors';
import { isRecord, type Json } from '../http/body';
import type { RemoveAccount } from '../identity/removeAccount';
import type { NoteMedia } from '../objects/NoteMedia';
import type { Processing } from '../processing/Processing';
import type { Context, Resolver, Resolvers } from './Context';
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

export interface ApiAnswer {
  data?: unknown;
  errors?: ApiError[];
}

const KNOWN_DOCUMENTS = 500;
const LONGEST_KNOWN = 20_000;
const MOST_WORDS = 5000;

/** Answers GraphQL operations. The documents of the app are few, so each is read and checked once. */
export class Api {
  private readonly schema = buildSchema(readFileSync(new URL('../schema.graphql', import.meta.url), 'utf8'));
  private readonly documents = new Map<string, DocumentNode>();

  constructor(
    processing: Processing,
    noteMedia: NoteMedia,
    removeAccount: RemoveAccount,
    private readonly log: (line: string) => void,
  ) {
    this.addResolvers([
      discoveryResolvers,
      feedResolvers,
      mapResolvers,
      noteResolvers(noteMedia),
      notificationResolvers,
      registrationCodeResolvers(processing),
      socialResolvers,
      spaceResolvers(processing),
      userResolvers(removeAccount),
    ]);
  }

  async answer(question: Json, context: Context): Promise<ApiAnswer> {
    const { query, variables, operationName } = question;
    const { document, errors: faults } = this.read(typeof query === 'string' ? query : '');
    if (!document) return { errors: faults?.map((error) => this.explain(error)) };

    const { data, errors } = await execute({
      schema: this.schema,
      document,
      operationName: typeof operationName === 'string' ? operationName : undefined,
      variableValues: isRecord(variables) ? variables : {},
      contextValue: context,
    });
    return errors ? { data, errors: errors.map((error) => this.explain(error)) } : { data };
  }

  private read(query: string): { document?: DocumentNode; errors?: readonly GraphQLError[] } {
    const known = this.documents.get(query);
    if (known) return { document: known };
    let document: DocumentNode;
    try {
      document = parse(query, { maxTokens: MOST_WORDS });
    } catch (error) {
      return { errors: [error as GraphQLError] };
    }
    const errors = validate(this.schema, document);
    if (errors.length > 0) return { errors };
    if (query.length <= LONGEST_KNOWN) {
      if (this.documents.size >= KNOWN_DOCUMENTS) this.documents.clear();
      this.documents.set(query, document);
    }
    return { document };
  }

  /** The app reads the kind of an error from its top level. */
  private explain(error: GraphQLError): ApiError {
    const { message, locations, path, originalError } = error;
    if (originalError instanceof Refusal) return { message, errorType: originalError.kind, locations, path };
    if (!originalError || originalError instanceof GraphQLError) {
      return { message, errorType: 'VALIDATION', locations, path };
    }
    this.log(originalError.stack ?? originalError.message);
    const reason = 'The service failed to answer.';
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
          ? atOnce(resolve)
          : resolve) as unknown as GraphQLFieldResolver<unknown, Context>;
      }
    }
  }
}

/** A mutation that fails leaves nothing behind. */
const atOnce =
  (resolve: Resolver): Resolver =>
  (source, args, context) =>
    context.store.transaction(() => resolve(source, args, context));
