import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, vi } from 'vitest';
import { type RunningService, type ServiceOptions, startService } from '../startService';

// A busy machine may take its time.
const PATIENCE_MS = 30_000;
vi.setConfig({ testTimeout: PATIENCE_MS });

const timeout = PATIENCE_MS;

/** Looks again until the expectations hold. */
export const eventually = (check: () => unknown): Promise<unknown> => vi.waitFor(check, { timeout });

/** Looks again until there is something, and answers it. */
export const until = <T>(find: () => T | Promise<T>) => vi.waitUntil(find, { timeout });

const endings: Array<() => unknown> = [];
afterEach(async () => {
  for (const end of endings.splice(0).reverse()) await end();
});

export const atTheEnd = (end: () => unknown): void => void endings.push(end);

export function newFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'plenoro-service-'));
  atTheEnd(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}

/** A service of its own, empty and quick, that ends with the test. */
export async function startTestService(options: ServiceOptions = {}): Promise<RunningService> {
  const service = await startService({
    port: 0,
    dataFolder: newFolder(),
    empty: true,
    stepTime: 1,
    ...options,
  });
  atTheEnd(service.close);
  return service;
}

interface Answer {
  // biome-ignore lint/suspicious/noExplicitAny: a test says by its expectations what it has asked for
  data: any;
  errors?: Array<{ errorType: string; message: string }>;
}

export interface Person {
  id: string;
  token: string;
  ask(query: string, variables?: object): Promise<Answer>;
  fetch(path: string, init?: RequestInit): Promise<Response>;
}

/** Somebody who uses the service: signed in, or without a token. */
export function visitor(url: string, token = 'ANONYMOUS', id = ''): Person {
  const call = (path: string, init: RequestInit = {}) =>
    fetch(path.startsWith('http') ? path : url + path, {
      ...init,
      headers: { Authorization: token, ...init.headers },
    });
  return {
    id,
    token,
    fetch: call,
    ask: async (query, variables) =>
      (await call('/graphql', { method: 'POST', body: JSON.stringify({ query, variables }) })).json(),
  };
}

export async function signIn(url: string, name: string): Promise<Person> {
  const body = JSON.stringify({ email: `${name}@example.com` });
  const answer = await (await fetch(`${url}/identity/google`, { method: 'POST', body })).json();
  const person = visitor(url, answer.accessToken, answer.user.id);
  await person.ask('mutation($input: UserInput) { userUpdate(input: $input) { id } }', {
    input: { username: name },
  });
  return person;
}

/** A new space of a person; its id. */
export async function createSpace(creator: Person, input: object = {}): Promise<string> {
  const id = randomUUID();
  await creator.ask('mutation($input: SpaceInput!) { spaceCreate(input: $input) { id } }', {
    input: { id, name: 'A space', sessionID: randomUUID(), ...input },
  });
  return id;
}
