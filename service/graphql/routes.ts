import type { IncomingMessage } from 'node:http';
import { Refusal } from '../errors';
import { readJson } from '../http/body';
import { originOf } from '../http/originOf';
import { json, type Reply } from '../http/Reply';
import type { Routes } from '../http/Router';
import type { Callers } from '../identity/Callers';
import type { Store } from '../store/Store';
import type { Api } from './Api';
import { Context } from './Context';

export function graphqlRoutes(store: Store, api: Api, callers: Callers): Routes {
  async function answer({ request }: { request: IncomingMessage }): Promise<Reply> {
    const question = await readJson(request);
    try {
      const viewer = await callers.identify(request);
      return json(await api.answer(question, new Context(store, viewer, originOf(request))));
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      return json({ data: null, errors: [{ message: error.message, errorType: error.kind }] });
    }
  }
  return { 'POST /graphql': answer, 'POST /api/graphql': answer };
}
