import { settings } from '#/core/config/settings';
import { createGraphQLClient } from '#/data/client/createGraphQLClient';
import { GraphQLErrorType, getServiceErrors } from '#/data/client/errors';
import { SpaceMinByID } from '#/data/documents/spaces';
import { Me } from '#/data/documents/users';
import type { SpaceMin } from '#/data/types';
import { readClaims } from '#/platform/identity/readClaims';
import { objectOf } from '#/renderer/states';
import type { UserConfig } from '#/runtime';
import { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { log } from './log';
import { ProblemError } from './problems';

export type MappedSpace = SpaceMin & { mapID: string };

/** Client errors that say nothing about the token: a slow request, or too many of them. */
const PASSING_STATUSES = [408, 425, 429];

/** Whether the backend has responded to a failed query, so that it would respond in the same way again. */
function isResponse(error: unknown): boolean {
  const status = Number(objectOf(error).statusCode ?? 0);
  return (
    getServiceErrors(error).length > 0 ||
    (status >= 400 && status < 500 && !PASSING_STATUSES.includes(status))
  );
}

/** The page's GraphQL and REST clients, and its own queries. */
export class Backend {
  readonly graphQL = createGraphQLClient({
    uri: settings.graphqlUrl,
    apiKey: settings.publicApiKey,
    getAuthToken: async () => this.getToken(),
  });

  readonly halcyra: HalcyraClient = HalcyraClient.createSingleton(settings.apiUrl, {
    before: async () => this.halcyra.registerHeaders({ Authorization: this.getToken() ?? 'ANONYMOUS' }),
  });

  constructor(private readonly getToken: () => string | undefined) {}

  /** Rejects with a `ProblemError` for a space that cannot be shown. */
  async fetchSpace(id: string): Promise<MappedSpace> {
    const { data } = await this.graphQL
      .query({ query: SpaceMinByID, variables: { id }, fetchPolicy: 'network-only' })
      .catch((error) => {
        const isUnknown = getServiceErrors(error)[0]?.errorType === GraphQLErrorType.VALIDATION;
        throw new ProblemError(isUnknown ? 'notFound' : 'network', error);
      });
    const space = data?.getSpaceByID?.node;
    if (!space || space.deletedAt) throw new ProblemError('notFound');
    if (!space.mapID) throw new ProblemError('noMap');
    return { ...space, mapID: space.mapID };
  }

  /** Resolves to null without a valid token. Rejects if the backend does not respond. */
  async fetchUser(): Promise<UserConfig | null> {
    const token = this.getToken();
    if (!token) return null;
    try {
      const me = (await this.graphQL.query({ query: Me })).data?.me;
      const groups = readClaims(token)['cognito:groups'];
      return me
        ? { id: me.id, userName: me.username, groups: new Set(Array.isArray(groups) ? groups : []) }
        : null;
    } catch (error) {
      log.warn('The user could not be fetched', error);
      if (isResponse(error)) return null;
      throw new ProblemError('noLayer', error);
    }
  }
}
