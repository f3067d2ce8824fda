import type { IncomingMessage } from 'node:http';
import { RequestError } from '../errors';
import { readJson } from '../http/body';
import { originOf } from '../http/originOf';
import { json, type Reply } from '../http/Reply';
import type { Routes } from '../http/Router';
import type { Callers } from '../identity/Callers';
import type { Store } from '../store/Store';
import type { Api } from './Api';
import { Context } from './Context';

export function graphqlRoutes(store: Store, api: Api, callers: Callers): Routes {
  async function handle({ request }: { request: IncomingMessage }): Promise<Reply> {
    const operation = await readJson(request);
    try {
      const viewer = await callers.identify(request);
      return json(await api.execute(operation, new Context(store, viewer, originOf(request))));
    } catch (error) {
      if (!(error instanceof RequestError)) throw error;
      return json({ data: null, errors: [{ message: error.message, errorType: error.kind }] });
    }
  }
  return { 'POST /graphql': handle, 'POST /api/graphql': handle };
}
