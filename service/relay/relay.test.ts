import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { eventually, onCleanup, startTestService } from '../testing/testService';

/** Somebody in a room, with everything that came to them. */
async function enter(url: string, room: string) {
  const socket = new WebSocket(url);
  const frames: Array<Record<string, unknown>> = [];
  socket.on('message', (data) => frames.push(JSON.parse(String(data))));
  await new Promise((done) => socket.once('open', done));
  onCleanup(() => socket.terminate());
  const send = (frame: object | string) =>
    socket.send(typeof frame === 'string' ? frame : JSON.stringify(frame));
  send({ kind: 0, room });
  await eventually(() => expect(frames.some(({ kind }) => kind === 0)).toBe(true));
  return { socket, frames, send, number: frames.find(({ kind }) => kind === 0)?.actorNumber };
}

test('a message reaches everybody in the room, and nobody else', async () => {
  const { relayUrl, relayHttpUrl } = await startTestService();
  const actors = async (room: string) => (await fetch(`${relayHttpUrl}/currentActors/${room}`)).json();
  const first = await enter(relayUrl, 'a room');
  const second = await enter(relayUrl, 'a room');
  const stranger = await enter(relayUrl, 'another');
  expect([first.number, second.number, stranger.number]).toEqual([1, 2, 1]);
  expect(await actors('a room')).toEqual([1, 2]);

  const content = { message: { code: 3, content: '{"ü":1}' }, opts: { targetActors: [7] } };
  second.send({ kind: 1, content });
  for (const { frames } of [first, second]) {
    await eventually(() => expect(frames.at(-1)).toEqual({ kind: 1, fromActor: 2, content }));
  }

  second.socket.terminate();
  await eventually(() => expect(first.frames.at(-1)).toEqual({ kind: 2, ev: 'ACTOR_LEFT', actorNumber: 2 }));
  // The number is not given again while somebody is there, and the room begins anew once it is empty.
  expect((await enter(relayUrl, 'a room')).number).toBe(3);
  expect(stranger.frames).toHaveLength(2);
  stranger.send({ kind: 2 });
  await eventually(async () => expect(await actors('another')).toEqual([]));
  expect((await enter(relayUrl, 'another')).number).toBe(1);
});

test('a broken frame costs its sender the connection, and nobody else anything', async () => {
  const { relayUrl } = await startTestService();
  const good = await enter(relayUrl, 'room');
  const deep = `{"kind":1,"content":${'['.repeat(1e5)}${']'.repeat(1e5)}}`;
  for (const broken of ['{', '[]', 'null', '"text"', deep, Buffer.from([1, 2])]) {
    const bad = await enter(relayUrl, 'room');
    const closed = new Promise((done) => bad.socket.once('close', done));
    bad.socket.send(broken);
    await closed;
  }
  good.send({ kind: 1, content: 'still here' });
  await eventually(() => expect(good.frames.at(-1)).toMatchObject({ kind: 1, content: 'still here' }));
});
