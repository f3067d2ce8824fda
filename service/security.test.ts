import { once } from 'node:events';
import { type ClientRequest, type IncomingMessage, request } from 'node:http';
import { text } from 'node:stream/consumers';
import { addTypenameToDocument } from '@apollo/client/utilities';
import { print } from 'graphql';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { Spaces } from '#/data/documents/Query';
import { Store } from './store/Store';
import { createSpace, onCleanup, signIn, startTestService, tempFolder, visitor } from './testing/testService';

const MB = 1024 * 1024;

async function responseTo(req: ClientRequest) {
  const [response] = (await once(req, 'response')) as [IncomingMessage];
  return { status: response.statusCode, body: await text(response) };
}

const repeat = (count: number, item: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => item(index)).join(' ');
const aliases = (count: number, field: string) => repeat(count, (index) => `a${index}: ${field}`);

test('only loopback names, IP literals and configured hosts are served', async () => {
  const { url, relayHttpUrl } = await startTestService({ allowedHosts: ['Studio.local'] });
  // fetch does not allow setting Host.
  const responsesAt = (Host: string) => {
    const headers = { Host, Origin: `http://${Host}` };
    const signInRequest = request(`${url}/identity/google`, { method: 'POST', headers });
    const actorsRequest = request(`${relayHttpUrl}/currentActors/room`, { headers });
    return Promise.all([signInRequest.end('{"email":"a@example.com"}'), actorsRequest.end()].map(responseTo));
  };
  for (const host of ['localhost:1', '127.0.0.1', '[::1]:8080', '192.168.1.20:8080', 'studio.local:8080']) {
    expect(await responsesAt(host), host).toMatchObject([{ status: 200 }, { status: 200 }]);
  }
  const rejection = { status: 403, body: expect.stringContaining('ALLOWED_HOSTS') };
  for (const host of ['evil.example', 'localhost.evil.example', '127.0.0.1.evil.example:8080']) {
    expect(await responsesAt(host), host).toEqual([rejection, rejection]);
  }
});

test('the relay rejects foreign pages, but accepts the dev server, phones and native clients', async () => {
  const { relayUrl } = await startTestService();
  const cases: Array<[headers: Record<string, string>, isAccepted: boolean]> = [
    [{}, true],
    [{ Origin: 'http://localhost:8081' }, true],
    [{ Origin: 'http://192.0.2.7:8080', Host: '192.0.2.7:8088' }, true],
    [{ Origin: 'http://203.0.113.9' }, false],
    [{ Origin: 'https://evil.example' }, false],
    [{ Origin: 'http://evil.example:8088', Host: 'evil.example:8088' }, false],
    [{ Origin: 'null' }, false],
  ];
  for (const [headers, isAccepted] of cases) {
    const socket = new WebSocket(relayUrl, { headers });
    const opened = await once(socket, 'open').then(Boolean, () => false);
    socket.terminate();
    expect(opened, JSON.stringify(headers)).toBe(isAccepted);
  }
});

test('progress in the ball game takes bounded space, and none from other web pages', async () => {
  const dataFolder = tempFolder();
  const { url } = await startTestService({ dataFolder });
  const save = async (user: string, inventory: object, headers = {}) => {
    const body = JSON.stringify({ player_inventory: inventory });
    const path = `${url}/game/update-inventory?channel_id=1&user_id=${user}`;
    return (await fetch(path, { method: 'POST', body, headers })).status;
  };
  expect(await save('known', { score: 1 }, { Origin: 'http://localhost:8081' })).toBe(200);
  expect(await save('known', { score: 2 }, { Origin: 'https://evil.example' })).toBe(403);
  expect(await save('known', { score: 'x'.repeat(1000) })).toBe(413);
  expect(await save('x'.repeat(1000), {})).toBe(413);

  const store = new Store(dataFolder);
  store.run(`WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 9999)
    INSERT INTO inventories SELECT '1', i, '{}' FROM n`);
  store.close();
  expect([await save('new', {}), await save('known', { score: 3 })]).toEqual([507, 200]);
});

test('a sign-up may have 16 KB, and comes from no other web page', async () => {
  const { url } = await startTestService();
  const signUp = async (custom: string, headers = {}) => {
    const attributes = { email: 'a@example.com', 'custom:note': custom };
    const body = JSON.stringify({
      Username: 'a@example.com',
      Password: 'a long password',
      UserAttributes: Object.entries(attributes).map(([Name, Value]) => ({ Name, Value })),
    });
    const operation = { 'X-Amz-Target': 'AWSCognitoIdentityProviderService.SignUp' };
    return (await fetch(`${url}/identity`, { method: 'POST', headers: { ...operation, ...headers }, body }))
      .status;
  };
  expect(await signUp('x'.repeat(16_384))).toBe(413);
  expect(await signUp('', { Origin: 'https://evil.example' })).toBe(403);
  expect(await signUp('', { Origin: 'http://localhost:8081' })).toBe(200);
});

test('guarded routes cannot be cached, framed or read across origins', async () => {
  const { url } = await startTestService();
  for (const path of ['/inbox', '/inbox/state', '/identity/google', '/identity/google/people']) {
    const { status, headers } = await fetch(url + path);
    const names = ['cache-control', 'content-security-policy', 'access-control-allow-origin'];
    expect([status, ...names.map((name) => headers.get(name))], path).toEqual([
      200,
      'no-store',
      "frame-ancestors 'self'",
      null,
    ]);
  }
  // The app reads these from the dev server's origin.
  expect((await fetch(`${url}/flags`)).headers.get('access-control-allow-origin')).toBe('*');
});

test('expensive queries are rejected with one error', async () => {
  const { url } = await startTestService({ empty: false });
  const author = await signIn(url, 'author');
  const id = await createSpace(author, { privacy: 'PERSONAL' });
  await author.graphql('mutation($input: SpaceUpdate!) { updateSpace(input: $input) { id } }', {
    input: { id, trailerPath: 'x'.repeat(900_000) },
  });
  const fanOut = (
    leaf: string,
    leaves = 30,
  ) => `{ getSpaces(filters: { first: 30 }) { ${aliases(30, 'edges { ...E }')} } }
    fragment E on SpaceEdge { ${aliases(leaves, 'node { ...S }')} }
    fragment S on Space { ${aliases(leaves, leaf)} }`;
  const longCursor = Buffer.from(JSON.stringify(['z'.repeat(500_000), 'z'])).toString('base64url');
  const cases: Record<string, [query: string, variables?: object]> = {
    aliases: [`${fanOut('creator { ...U }')} fragment U on User { ${aliases(30, 'id')} }`],
    'fields without a resolver': [fanOut('__typename')],
    errors: [fanOut('likes(after: "invalid") { edges { cursor } }')],
    'a long value': [`{ getSpaceByID(id: "${id}") { node { ${aliases(100, 'trailerPath')} } } }`],
    'a long alias': [fanOut(`id ${'x'.repeat(15_000)}: id`, 1)],
    'a long literal': [
      fanOut(`creator { followers(filters: { ids: [${'1 '.repeat(1000)}] }) { __typename } }`, 1),
    ],
    'a long variable': [
      `query($c: String) ${fanOut('likes(after: $c) { edges { cursor } }', 1)}`,
      { c: longCursor },
    ],
    'database lookups': [fanOut('creator { followers { totalCount } }', 3)],
    scans: [`{ ${aliases(50, 'userSearch(filters: { text: "?" }) { totalCount }')} }`],
    repeats: [`{ me { ${'id '.repeat(1000)} } }`],
    padding: [`${'\n'.repeat(100_000)} { __typename }`],
    introspection: ['{ __schema { __typename } }'],
  };
  for (const [title, [query, variables]] of Object.entries(cases)) {
    const { data, errors } = await visitor(url).graphql(query, variables);
    expect([data ?? null, errors?.map(({ errorType }) => errorType)], title).toEqual([null, ['VALIDATION']]);
    expect(errors?.[0]?.message, title).toMatch(/too (expensive|long|often)|introspection/);
  }

  // Each of these errors would quote the whole variable.
  const unknownKeys = Object.fromEntries(Array.from({ length: 100 }, (_, index) => [`key${index}`, 1]));
  const query = 'query($f: SpaceFilters!) { getSpaces(filters: $f) { totalCount } }';
  expect((await visitor(url).graphql(query, { f: unknownKeys })).errors).toHaveLength(2);
});

test("the app's largest request stays within the budget, twice over", async () => {
  const dataFolder = tempFolder();
  const { url } = await startTestService({ dataFolder });
  const { id: creatorID, graphql } = await signIn(url, 'collector');
  const store = new Store(dataFolder);
  store.transaction(() => {
    const pointOfInterest = { id: 'pier', location: { latitude: 1, longitude: 2 } };
    const space = { name: 'A draft', creatorID, pointOfInterest, createdAt: '', updatedAt: '' };
    for (let index = 0; index < 1000; index++) store.insert('spaces', { ...space, id: String(index) });
  });
  store.close();
  const twice = print(addTypenameToDocument(Spaces)).replace(
    /^( {2})(getSpaces[\s\S]+?\n {2}\})/m,
    '$1$2 again: $2',
  );
  const { data } = await graphql(twice, { filters: { creatorID, first: 1000 } });
  expect(data?.again.edges).toHaveLength(1000);
});

test('large bodies share one memory budget, which small requests and blobs do not need', async () => {
  const { url } = await startTestService();
  const user = await signIn(url, 'uploader');
  const photo = Buffer.from(JSON.stringify({ type: 'base64', asset: '/9j/'.padEnd(2.5 * MB, 'A') }));
  // Each upload withholds its last byte, so all are buffered at once.
  const uploads = Array.from({ length: 39 }, () => {
    const headers = { Authorization: user.token, 'Content-Length': photo.length + 1 };
    const req = request(`${url}/api/assets`, { method: 'POST', headers }).on('error', () => {});
    onCleanup(() => req.destroy());
    req.write(photo);
    return { sent: req, response: responseTo(req) };
  });
  expect((await Promise.race(uploads.map(({ response }) => response))).status).toBe(503);
  expect((await user.graphql('{ me { id } }')).errors).toBeUndefined();
  expect((await user.fetch('/api/layers/composer/blobs/large', { method: 'PUT', body: photo })).status).toBe(
    200,
  );

  for (const { sent: req } of uploads) req.end(' ');
  const responses = await Promise.all(uploads.map(({ response }) => response));
  expect(responses.map(({ status }) => status).sort()).toEqual([...Array(38).fill(200), 503]);

  const body = JSON.stringify({ type: 'base64', asset: '/9j/', padding: Array(MB / 2).fill({}) });
  expect((await user.fetch('/api/assets', { method: 'POST', body })).status).toBe(400);
  expect((await user.fetch('/api/assets', { method: 'POST', body: body.padEnd(3 * MB) })).status).toBe(413);
});

test('deeply nested JSON and invalid Unicode are client errors', async () => {
  const { url } = await startTestService();
  const deep = `${'{"a":'.repeat(50_000)}1${'}'.repeat(50_000)}`;
  for (const [path, body] of [
    ['/game/update-inventory?channel_id=1&user_id=2', `{"player_inventory":${deep}}`],
    ['/inbox/flags', `{"name":"flag","value":${deep}}`],
    ['/inbox/push', '{"notificationID":"\\ud800"}'],
  ]) {
    expect((await fetch(url + path, { method: 'POST', body })).status, path).toBe(400);
  }
});
