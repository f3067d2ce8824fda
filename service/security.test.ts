import { once } from 'node:events';
import { type ClientRequest, type IncomingMessage, request } from 'node:http';
import { text } from 'node:stream/consumers';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { createSpace, onCleanup, signIn, startTestService, visitor } from './testing/testService';

const MB = 1024 * 1024;

async function responseTo(sent: ClientRequest) {
  const [response] = (await once(sent, 'response')) as [IncomingMessage];
  return { status: response.statusCode, body: await text(response) };
}

const repeat = (count: number, item: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => item(index)).join(' ');
const aliases = (count: number, field: string) => repeat(count, (index) => `a${index}: ${field}`);

test('only loopback names, IP literals and configured hosts are served', async () => {
  const { url } = await startTestService({ allowedHosts: ['Studio.local'] });
  // fetch does not allow setting Host.
  const signInAt = (Host: string) => {
    const options = { method: 'POST', headers: { Host, Origin: `http://${Host}` } };
    return responseTo(request(`${url}/identity/google`, options).end('{"email":"a@example.com"}'));
  };
  for (const host of ['localhost:1', '127.0.0.1', '[::1]:8080', '192.168.1.20:8080', 'studio.local:8080']) {
    expect((await signInAt(host)).status, host).toBe(200);
  }
  for (const host of ['evil.example', 'localhost.evil.example', '127.0.0.1.evil.example:8080']) {
    expect(await signInAt(host), host).toEqual({
      status: 403,
      body: expect.stringContaining('ALLOWED_HOSTS'),
    });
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
  const fanOut = (leaf: string) => `{ getSpaces(filters: { first: 30 }) { ${aliases(30, 'edges { ...E }')} } }
    fragment E on SpaceEdge { ${aliases(30, 'node { ...S }')} }
    fragment S on Space { ${aliases(30, leaf)} }`;
  const queries = [
    `${fanOut('creator { ...U }')} fragment U on User { ${aliases(30, 'id')} }`,
    fanOut('__typename'),
    fanOut('likes(after: "invalid") { edges { cursor } }'),
    `{ getSpaceByID(id: "${id}") { node { ${aliases(1000, 'trailerPath')} } } }`,
    `{ me { ${repeat(4000, () => 'id')} } }`,
    '{ __schema { __typename } }',
  ];
  for (const query of queries) {
    const { data, errors } = await visitor(url).graphql(query);
    expect([data ?? null, errors?.map(({ errorType }) => errorType)], query.slice(-60)).toEqual([
      null,
      ['VALIDATION'],
    ]);
  }
});

test('large bodies share one memory budget, which small requests do not need', async () => {
  const { url } = await startTestService();
  const user = await signIn(url, 'uploader');
  const body = Buffer.alloc(50 * MB);
  const path = '/api/layers/composer/blobs/large';
  // Each upload withholds its last byte, so both are buffered at once.
  const uploads = [0, 1].map(() => {
    const headers = { Authorization: user.token, 'Content-Length': body.length + 1 };
    const sent = request(url + path, { method: 'PUT', headers }).on('error', () => {});
    onCleanup(() => sent.destroy());
    sent.write(body);
    return { sent, response: responseTo(sent) };
  });
  expect((await Promise.race(uploads.map(({ response }) => response))).status).toBe(503);
  expect((await user.graphql('{ me { id } }')).errors).toBeUndefined();

  for (const { sent } of uploads) sent.end('x');
  const responses = await Promise.all(uploads.map(({ response }) => response));
  expect(responses.map(({ status }) => status).sort()).toEqual([200, 503]);
  expect((await user.fetch(path, { method: 'PUT', body })).status).toBe(200);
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
