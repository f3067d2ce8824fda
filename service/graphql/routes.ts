import type { IncomingMessage } from 'node:http';
import { RequestError } from '../errors';
import { readJson } from '../http/body';
import { type HttpResponse, json } from '../http/HttpResponse';
import { originOf } from '../http/originOf';
import type { Routes } from '../http/Router';
import type { Authenticator } from '../identity/Authenticator';
import type { Store } from '../store/Store';
import type { Api } from './Api';
import { Context } from './Context';

export function graphqlRoutes(store: Store, api: Api, authenticator: Authenticator): Routes {
  async function handle({ request }: { request: IncomingMessage }): Promise<HttpResponse> {
    const operation = await readJson(request);
    try {
      const viewer = await authenticator.authenticate(request);
      return json(await api.execute(operation, new Context(store, viewer, originOf(request))));
    } catch (error) {
      if (!(error instanceof RequestError)) throw error;
      return json({ data: null, errors: [{ message: error.message, errorType: error.kind }] });
    }
  }
  return { 'POST /graphql': handle, 'POST /api/graphql': handle };
}
