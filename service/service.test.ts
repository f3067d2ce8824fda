/*
 * Tests the service from outside, over HTTP and raw sockets, for how it copes with bad input,
 * sudden death and competing starts. Two tests run it inside the test process through
 * `startTestService`; the kill test spawns a real child process, since a SIGKILL would otherwise
 * end the test run too. Tests that restart the service reuse one temporary data folder, and so
 * depend on the previous instance having ended first.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { connect } from 'node:net';
import { expect, test } from 'vitest';
import type { RunningService } from './startService';
import { releaseFiles } from './testing/releaseFiles';
import { createSpace, onCleanup, signIn, startTestService, tempFolder, visitor } from './testing/testService';

test('malformed input gets a clear error and the service stays up', async () => {
  const { url } = await startTestService();
  // The slashes in the paths are written as `%2f` because `fetch` would resolve a plain `../`
  // before sending, and the service would never see it. The unclosed braces expect 200, as GraphQL
  // reports a syntax error in the body and not in the status.
  const cases: Array<[method: string, path: string, body: string | undefined, status: number]> = [
    ['POST', '/graphql', '{"query": "{ me', 400],
    ['POST', '/graphql', '[]', 400],
    ['POST', '/graphql', JSON.stringify({ query: '{'.repeat(1e5) }), 200],
    ['POST', '/graphql', 'x'.repeat(1e7), 413],
    ['POST', '/identity', '{"Username": {}}', 400],
    ['GET', '/places/..%2f..%2f..%2fpackage.json', undefined, 404],
    ['GET', '/stream/..%2f..%2findex.ts', undefined, 404],
    ['GET', '/stream/..%2f/high.mp4', undefined, 404],
    ['GET', '/image/%00/thumbnail.png', undefined, 400],
    ['GET', '/%E0%A4%A', undefined, 404],
    ['GET', '/api/maps/%E0%A4%A/frames', undefined, 400],
    ['GET', '/api/maps/unknown/frames', undefined, 404],
    ['DELETE', '/graphql', undefined, 405],
    ['PUT', '/api/layers/composer/blobs/space_00000000-0000-4000-8000-000000000000_x', 'text', 404],
  ];
  for (const [method, path, body, status] of cases) {
    const response = await fetch(url + path, { method, body });
    expect(response.status, `${method} ${path}`).toBe(status);
    expect(await response.json()).toBeTruthy();
  }

  // Sixty nested levels with balanced braces, so the query parses and only its depth is unusual.
  const deep = `{ getUsers { edges { node { ${'followers { edges { node { '.repeat(60)} id ${'} } }'.repeat(60)} } } } }`;
  const queries = [
    deep,
    '{ getSpaceByID(id: "a\\u0000b") { id } }',
    '{ getSpaces(filters: { first: -1 }) { edges { cursor } } }',
  ];
  for (const query of queries) {
    const { data, errors } = await visitor(url).graphql(query);
    // An empty user list or a `VALIDATION` error passes. The last two queries don't ask for
    // `getUsers`, so for them only the error will do.
    expect(data?.getUsers?.edges ?? errors?.[0]?.errorType, query.slice(0, 50)).toSatisfy(
      (response) => response === 'VALIDATION' || response.length === 0,
    );
  }

  // Mentions form a cycle that a query can follow to any depth.
  const users = [await signIn(url, 'a'), await signIn(url, 'b'), await signIn(url, 'c')] as const;
  const space = await createSpace(users[0], { privacy: 'PUBLIC' });
  const caption = 'mutation($id: ID!) { updateSpace(input: { id: $id, caption: "@a @b @c" }) { id } }';
  await users[0].graphql(caption, { id: space });
  // With three mentions at each of 12 levels, following them all would reach 3^12 = 531,441 nodes.
  const cycle = `${'mentions { object { ... on Space { '.repeat(12)} id ${'} } }'.repeat(12)}`;
  const { errors } = await visitor(url).graphql(`{ getSpaceByID(id: "${space}") { node { ${cycle} } } }`);
  expect(errors?.[0]?.errorType).toBe('VALIDATION');

  // `fetch` can't send something that isn't HTTP, hence the raw socket.
  const socket = connect(Number(new URL(url).port), 'localhost');
  socket.end('NOT HTTP AT ALL\r\n\r\n');
  // The empty `data` listener keeps the socket flowing; with unread data it might never emit
  // `close`.
  await new Promise((done) => socket.on('data', () => {}).on('close', done));
  expect(await (await fetch(`${url}/health`)).json()).toEqual({ status: 'ok' });
});

test('confirmed writes and sessions survive a kill', async () => {
  const dataFolder = tempFolder();
  const start = async (): Promise<{ process: ChildProcess; url: string }> => {
    const ports = { PORT: '0', RELAY_PORT: '', RELAY_HTTP_PORT: '' };
    const env = { ...process.env, ...ports, DATA_FOLDER: dataFolder };
    const child = spawn(process.execPath, ['--import', 'tsx', 'service/index.ts'], {
      env,
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    onCleanup(() => child.kill('SIGKILL'));
    for await (const line of child.stdout) {
      const url = /http:\S+/.exec(String(line))?.[0];
      if (url) return { process: child, url };
    }
    // Reached when the output ends without a URL, so a failed start gives an error instead of a
    // hanging test.
    throw new Error('The service did not start.');
  };

  const first = await start();
  const { token } = await signIn(first.url, 'somebody');
  const path = '/api/layers/composer/blobs/a%20key';
  // About 1.2 MB of UTF-8 with a non-ASCII letter, CRLF and a NUL, to show that the text comes
  // back unchanged.
  const scene = '{"ü": 1}\r\n\u0000'.repeat(1e5);
  await visitor(first.url, token).fetch(path, { method: 'PUT', body: scene });
  // Listens before the kill so that the exit can't be missed. The second start needs the first
  // process gone, as both use the same data folder.
  const exited = new Promise((done) => first.process.once('exit', done));
  first.process.kill('SIGKILL');
  await exited;

  const again = visitor((await start()).url, token);
  expect((await again.graphql('{ me { username } }')).data.me).toEqual({ username: 'somebody' });
  expect(await (await again.fetch(path)).text()).toBe(scene);
});

test('a port or data folder in use is reported, and its data survives a fresh start', async () => {
  const dataFolder = tempFolder();
  const first = await startTestService({ dataFolder });
  await signIn(first.url, 'somebody');
  const port = Number(new URL(first.url).port);
  // The relay ports are given as 0 because a nonzero `port` would make them default to 8088 and
  // 8089, and a clash there could hide the one tested.
  await expect(startTestService({ port, relayPort: 0, relayHttpPort: 0 })).rejects.toThrow(
    `Port ${port} is already in use`,
  );
  // The refusal has to come before `fresh` deletes anything; the count of 1 further down proves
  // that it did.
  await expect(startTestService({ dataFolder, fresh: true })).rejects.toThrow(dataFolder);
  await first.close();

  const search = '{ userSearch(filters: { text: "somebody" }) { totalCount } }';
  const found = async ({ url }: RunningService) =>
    (await visitor(url).graphql(search)).data.userSearch.totalCount;
  const second = await startTestService({ dataFolder });
  expect(await found(second)).toBe(1);
  await second.close();
  await releaseFiles();
  expect(await found(await startTestService({ dataFolder, fresh: true }))).toBe(0);
});
