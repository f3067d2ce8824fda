import { once } from 'node:events';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { createSpace, signIn, startTestService } from '../testing/testService';

const post = (url: string, body: object, headers = {}) =>
  fetch(url, { method: 'POST', body: JSON.stringify(body), headers });

async function* eventsOf(url: string): AsyncGenerator<unknown> {
  const { body } = await fetch(url);
  for await (const chunk of body ?? []) {
    for (const [, data = ''] of Buffer.from(chunk)
      .toString()
      .matchAll(/^data: (.*)$/gm))
      yield JSON.parse(data);
  }
}

test('flag changes are pushed to the app and persisted', async () => {
  const { url } = await startTestService();
  const events = eventsOf(`${url}/flags/events`);
  expect((await events.next()).value).toEqual({});
  await post(`${url}/inbox/flags`, { name: 'verboseLogs', value: true });
  expect((await events.next()).value).toEqual({ verboseLogs: true });
  expect(await (await fetch(`${url}/flags`)).json()).toEqual({ verboseLogs: true });
  await post(`${url}/inbox/flags`, { name: 'verboseLogs' });
  expect((await events.next()).value).toEqual({});
});

test('cross-origin pages cannot read codes or sign in', async () => {
  const { url } = await startTestService();
  const headers = { Origin: 'https://elsewhere.example' };
  expect((await fetch(`${url}/inbox/state`, { headers })).status).toBe(403);
  expect((await post(`${url}/identity/google`, { email: 'a@example.com' }, headers)).status).toBe(403);
  expect((await post(`${url}/identity/google`, { email: 'a@example.com' }, { Origin: url })).status).toBe(
    200,
  );
});

test('a former employee no longer edits a live room', async () => {
  const { url, relayUrl } = await startTestService();
  const [owner, employee] = [await signIn(url, 'owner'), await signIn(url, 'employee')];
  const setGroups = (groups: string) => post(`${url}/inbox/groups`, { id: employee.id, groups });
  await setGroups('Employees');
  const room = `space_${await createSpace(owner, { privacy: 'PUBLIC' })}_composer`;
  const socket = new WebSocket(relayUrl);
  socket.on('open', () => socket.send(JSON.stringify({ kind: 0, room, token: employee.token })));
  await once(socket, 'message');
  const closed = once(socket, 'close');
  await setGroups('');
  expect((await closed)[0]).toBe(4001);
});
