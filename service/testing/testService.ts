import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished, vi } from 'vitest';
import { type RunningService, type ServiceOptions, startService } from '../startService';
import { releaseFiles } from './releaseFiles';

// Generous, for busy CI machines.
const timeout = 30_000;

/** Retries until the assertions pass. */
export const eventually = (check: () => unknown): Promise<unknown> => vi.waitFor(check, { timeout });

/** Polls until `find` returns a truthy value, and resolves to it. */
export const until = <T>(find: () => T | Promise<T>) => vi.waitUntil(find, { timeout });

/** Runs after the test, the last one first. `afterEach` would apply only to the first of the files that share this module. */
export const onCleanup = (cleanup: () => unknown): void => onTestFinished(async () => void (await cleanup()));

export function tempFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'plenoro-service-'));
  onCleanup(async () => {
    await releaseFiles();
    rmSync(folder, { recursive: true, force: true });
  });
  return folder;
}

/** Starts an empty service with instant processing. It is closed after the test. */
export async function startTestService(options: ServiceOptions = {}): Promise<RunningService> {
  const service = await startService({
    port: 0,
    dataFolder: tempFolder(),
    empty: true,
    stepTime: 1,
    ...options,
  });
  onCleanup(service.close);
  return service;
}

interface GraphQLResponse {
  // biome-ignore lint/suspicious/noExplicitAny: each test asserts the shape that it queried
  data: any;
  errors?: Array<{ errorType: string; message: string }>;
}

export interface TestUser {
  id: string;
  token: string;
  graphql(query: string, variables?: object): Promise<GraphQLResponse>;
  fetch(path: string, init?: RequestInit): Promise<Response>;
}

/** A client of the service, anonymous unless a token is given. */
export function visitor(url: string, token = 'ANONYMOUS', id = ''): TestUser {
  const call = (path: string, init: RequestInit = {}) =>
    fetch(path.startsWith('http') ? path : url + path, {
      ...init,
      headers: { Authorization: token, ...init.headers },
    });
  return {
    id,
    token,
    fetch: call,
    graphql: async (query, variables) =>
      (await call('/graphql', { method: 'POST', body: JSON.stringify({ query, variables }) })).json(),
  };
}

export async function signInByEmail(url: string, email: string): Promise<TestUser> {
  const body = JSON.stringify({ email });
  const response = await (await fetch(`${url}/identity/google`, { method: 'POST', body })).json();
  return visitor(url, response.accessToken, response.user.id);
}

/** Signs up a new user with this username. */
export async function signIn(url: string, name: string): Promise<TestUser> {
  const user = await signInByEmail(url, `${name}@example.com`);
  await user.graphql('mutation($input: UserInput) { userUpdate(input: $input) { id } }', {
    input: { username: name },
  });
  return user;
}

/** Creates a space and returns its ID. */
export async function createSpace(creator: TestUser, input: object = {}): Promise<string> {
  const id = randomUUID();
  await creator.graphql('mutation($input: SpaceInput!) { spaceCreate(input: $input) { id } }', {
    input: { id, name: 'A space', sessionID: randomUUID(), ...input },
  });
  return id;
}
