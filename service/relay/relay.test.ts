/*
 * Exercises the relay and the snapshot store, almost throughout with real WebSocket and HTTP
 * connections to a service started for each test. `join` opens a socket, asks for a room and hands
 * back an array of frames that keeps growing afterwards, so the tests poll it with `eventually` or
 * wait for the next message. `startSpace` adds a space with an owner, who joins as an editor, and
 * users who join as visitors. Actor numbers follow the order of joining, so the order of the
 * awaited joins is part of what a test expects. Fake timers and a clock passed to the service
 * stand in for waiting.
 */
import { once } from 'node:events';
import { expect, test, vi } from 'vitest';
import { type ClientOptions, WebSocket } from 'ws';
import type { AllowedHosts } from '../http/AllowedHosts';
import {
  createSpace,
  eventually,
  onCleanup,
  signIn,
  signInByEmail,
  startTestService,
  type TestUser,
  visitor,
} from '../testing/testService';
import { Relay } from './Relay';
import type { RoomRights } from './roomAccess';
import { Snapshots } from './Snapshots';

/**
 * Joins a room and collects the frames received. `actorNumber` is undefined if the relay closes the socket instead.
 */
async function join(url: string, room: string, token?: string, options?: ClientOptions) {
  const socket = new WebSocket(url, options);
  const frames: Array<Record<string, unknown>> = [];
  // Registered before the join frame is sent and ahead of the listener below, so the relay's first
  // reply is already in `frames` when the returned promise resolves.
  socket.on('message', (data) => frames.push(JSON.parse(String(data))));
  await new Promise((done) => socket.once('open', done));
  onCleanup(() => socket.terminate());
  const send = (frame: object | string) =>
    socket.send(typeof frame === 'string' ? frame : JSON.stringify(frame));
  send({ kind: 0, room, token });
  // A refused join produces no frame, only a close, so both events have to end the wait.
  await new Promise((done) => socket.once('message', done).once('close', done));
  return { socket, frames, send, actorNumber: frames.find(({ kind }) => kind === 0)?.actorNumber };
}

test('a message reaches all members of its room and no one else', async () => {
  const { relayUrl, relayHttpUrl } = await startTestService();
  const actors = async (room: string) => (await fetch(`${relayHttpUrl}/currentActors/${room}`)).json();
  const first = await join(relayUrl, 'a room');
  const second = await join(relayUrl, 'a room');
  const stranger = await join(relayUrl, 'another');
  // Each room counts its own actors, so the only member of the other room is number 1 again.
  expect([first.actorNumber, second.actorNumber, stranger.actorNumber]).toEqual([1, 2, 1]);
  expect(await actors('a room')).toEqual([1, 2]);

  // No member has the number 7. The relay does not look into the content, so both members receive
  // it unchanged, the sender included.
  const content = { message: { code: 3, content: '{"ü":1}' }, opts: { targetActors: [7] } };
  second.send({ kind: 1, content });
  for (const { frames } of [first, second]) {
    await eventually(() => expect(frames.at(-1)).toEqual({ kind: 1, fromActor: 2, content }));
  }

  // Drops the connection without a leave frame. The relay must notice the close by itself and tell
  // the remaining members.
  second.socket.terminate();
  await eventually(() => expect(first.frames.at(-1)).toEqual({ kind: 2, ev: 'ACTOR_LEFT', actorNumber: 2 }));
  // Numbers are not reused until the room is empty.
  expect((await join(relayUrl, 'a room')).actorNumber).toBe(3);
  // These are the reply to its own join and the event that announces it. A third frame would have
  // come from the other room.
  expect(stranger.frames).toHaveLength(2);
  // A frame of kind 2 leaves the room but keeps the socket open. The last one out removes the room
  // and its counter, so the next arrival is number 1.
  stranger.send({ kind: 2 });
  // The frame and the HTTP request travel over different connections, so the list may be requested
  // before the relay has handled the leave.
  await eventually(async () => expect(await actors('another')).toEqual([]));
  expect((await join(relayUrl, 'another')).actorNumber).toBe(1);
});

test('joining and leaving in one breath leaves an empty room', async () => {
  const { relayUrl, relayHttpUrl } = await startTestService();
  const { send, frames } = await join(relayUrl, 'first');
  // These frames are sent without waiting for replies, so the leave arrives while the token for
  // the second room may still be being checked.
  send({ kind: 0, room: 'second' });
  send({ kind: 2 });
  // Joined last, so the relay is done with the second room.
  send({ kind: 0, room: 'third' });
  // Two replies, for the first and the third room. The leave clears the pending join of the
  // second, whose check then ends without a reply.
  await eventually(() => expect(frames.filter(({ kind }) => kind === 0)).toHaveLength(2));
  const actors = async (room: string) => (await fetch(`${relayHttpUrl}/currentActors/${room}`)).json();
  expect(await Promise.all(['first', 'second', 'third'].map(actors))).toEqual([[], [], [1]]);
});

test('a room that has used up its actor numbers starts again at 1', async () => {
  // The relay is built directly because the limit of 2 is a constructor argument. The stubs have
  // just the methods that a connection and a join call.
  const hosts = { allowsOrigin: () => true } as unknown as AllowedHosts;
  const rights = { check: async () => ({ userID: '', isEditor: false }) } as unknown as RoomRights;
  const relay = new Relay(hosts, rights, undefined, 2);
  onCleanup(() => relay.close());
  const { relayUrl } = await relay.open({ port: 0, httpPort: 0, host: '127.0.0.1' });
  const members = [await join(relayUrl, 'room'), await join(relayUrl, 'room')] as const;
  // The listeners must be attached before the third join, because it is that join which closes
  // both sockets.
  const closed = members.map(async ({ socket }) => (await once(socket, 'close'))[0]);
  const third = await join(relayUrl, 'room');
  // The counter stands at the limit of 2, so both members are dismissed with 4001, the emptied
  // room is deleted, and the newcomer starts a fresh one as number 1.
  expect([third.frames[0], await Promise.all(closed)]).toEqual([
    { kind: 0, actorNumber: 1, actors: [1], editors: [] },
    [4001, 4001],
  ]);
});

test('a client that answers pings stays, and a silent one goes', async () => {
  onCleanup(() => vi.useRealTimers());
  // Must precede the start of the service, because the relay creates its heartbeat interval when
  // it is constructed. Only intervals are faked, so timeouts keep running in real time.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const { relayUrl } = await startTestService();
  const lively = await join(relayUrl, 'room');
  const silent = await join(relayUrl, 'room', undefined, { autoPong: false });
  const pings = [lively, silent].map(({ socket }) => once(socket, 'ping'));
  // At the first beat both sockets still count as alive from connecting. The relay clears that
  // mark and pings them, and only a pong sets it again.
  vi.advanceTimersByTime(15_000);
  await Promise.all(pings);
  // This arrives after the pong.
  lively.send({ kind: 1, content: 'still here' });
  await eventually(() => expect(lively.frames.at(-1)).toMatchObject({ content: 'still here' }));
  const gone = once(silent.socket, 'close');
  // At the second beat the silent socket has no mark left and is terminated.
  vi.advanceTimersByTime(15_000);
  await gone;
  expect(lively.socket.readyState).toBe(WebSocket.OPEN);
});

test('a malformed frame disconnects only its sender', async () => {
  const { relayUrl } = await startTestService();
  const good = await join(relayUrl, 'room');
  const deep = `{"kind":1,"content":${'['.repeat(1e5)}${']'.repeat(1e5)}}`;
  // Covers text that is not JSON, JSON that is not an object with a kind, extreme nesting, and a
  // binary frame, which the relay reads as empty text.
  for (const broken of ['{', '[]', 'null', '"text"', deep, Buffer.from([1, 2])]) {
    const bad = await join(relayUrl, 'room');
    // Any close code will do here; what matters is that the sender goes and the other member
    // stays.
    const closed = new Promise((done) => bad.socket.once('close', done));
    bad.socket.send(broken);
    await closed;
  }
  good.send({ kind: 1, content: 'still here' });
  await eventually(() => expect(good.frames.at(-1)).toMatchObject({ kind: 1, content: 'still here' }));
});

test('an editor can send a large string, but not a large number of values', async () => {
  const { relayUrl, owner, room } = await startSpace('PUBLIC');
  const editor = await join(relayUrl, room, owner.token);
  // About a megabyte of quotes, backslashes and commas, which together are still one JSON string
  // and so one value.
  const edits = JSON.stringify({ '"': Array(2e5).fill('\\') });
  editor.send({ kind: 1, content: edits });
  await eventually(() => expect(editor.frames.at(-1)).toMatchObject({ content: edits }));
  const closed = once(editor.socket, 'close');
  // Only about 4 KB, so it is the 1,001 array elements that get it refused, not its size.
  editor.send(`{"kind":1,"content":[${'[],'.repeat(1000)}0]}`);
  expect((await closed)[0]).toBe(1009);
});

test('nobody can flood a room, and no visitor disconnects a slow member', async () => {
  const { relayUrl, owner, room } = await startSpace('PUBLIC');
  const editor = await join(relayUrl, room, owner.token);
  const slow = await join(relayUrl, room, owner.token);
  // It stops reading, so whatever the relay sends to it piles up until the end of the test.
  slow.socket.pause();
  const large = await join(relayUrl, room);
  const closed = once(large.socket, 'close');
  // 100,000 characters exceed the 65,536 bytes allowed in a visitor's frame.
  large.send({ kind: 1, content: 'x'.repeat(1e5) });
  expect((await closed)[0]).toBe(1009);

  // A rate limit that starts from here on is lifted only when the test advances the clock, so a
  // paused sender stays paused while its flood is counted.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onCleanup(() => vi.useRealTimers());
  // With 1,024 bytes charged on top of each frame, a visitor's costs about 1,547, so some 85 fit
  // into 128 KB. An editor's costs about 101,000, so some 42 fit into 4 MB. Both are below half
  // the count.
  for (const [token, count, size] of [
    [undefined, 1000, 500],
    [owner.token, 100, 1e5],
  ] as const) {
    const sender = await join(relayUrl, room, token);
    const flood = () => editor.frames.filter(({ fromActor }) => fromActor === sender.actorNumber).length;
    for (let i = 0; i < count; i++) sender.send({ kind: 1, content: 'x'.repeat(size) });
    // Twenty round trips of the editor's own messages give the relay time to take in as much of
    // the flood as it will.
    for (let content = 0; content < 20; content++) {
      editor.send({ kind: 1, content });
      while (editor.frames.at(-1)?.content !== content) await once(editor.socket, 'message');
    }
    expect(flood()).toBeLessThan(count / 2);
    // What exceeds the limit is delayed, not lost.
    while (flood() < count) {
      // Each second resets the sender's count and resumes its socket. Yielding to the event loop
      // then lets the frames through.
      vi.advanceTimersByTime(1000);
      await new Promise(setImmediate);
    }
  }
  slow.socket.resume();
  // The editor joined just before the slow member and has one extra frame, its own join event.
  // Both floods total under 11 MB, below the 16 MB at which visitors' messages are skipped, so
  // nothing may be missing.
  while (slow.frames.length < editor.frames.length - 1) await once(slow.socket, 'message');
});

async function startSpace(privacy: string, now?: () => number) {
  const service = await startTestService({ now });
  const [owner, stranger] = [await signIn(service.url, 'owner'), await signIn(service.url, 'stranger')];
  const room = `space_${await createSpace(owner, { privacy })}_composer`;
  return { ...service, owner, stranger, anonymous: visitor(service.url), room };
}

test('editors are flagged in the actor list, events and messages, and the flag cannot be forged', async () => {
  const { relayUrl, owner, stranger, room } = await startSpace('PUBLIC');
  const guest = await join(relayUrl, room, stranger.token);
  const editor = await join(relayUrl, room, owner.token);
  expect(editor.frames[0]).toEqual({ kind: 0, actorNumber: 2, actors: [1, 2], editors: [2] });
  editor.send({ kind: 1, content: 'edit' });
  // Frames from two sockets have no fixed order, so the forgery waits until the edit has arrived.
  await eventually(() => expect(guest.frames).toHaveLength(4));
  // The relay takes only the content from this frame and fills in the number and the flag from its
  // own record of the member.
  guest.send({ kind: 1, content: 'forgery', editor: true, fromActor: 2 });
  await eventually(() =>
    expect(guest.frames.slice(2)).toEqual([
      { kind: 2, ev: 'ACTOR_JOINED', actorNumber: 2, editor: true },
      { kind: 1, fromActor: 2, editor: true, content: 'edit' },
      { kind: 1, fromActor: 1, content: 'forgery' },
    ]),
  );
});

test("a draft's room rejects everyone but its creator, and appears empty to others", async () => {
  const { relayUrl, relayHttpUrl, owner, stranger, anonymous, room } = await startSpace('PRIVATE');
  expect((await join(relayUrl, room, owner.token)).actorNumber).toBe(1);
  // The last two use the owner's token, so the name alone must get them refused: one contains the
  // snapshot marker, the other is longer than 200 characters.
  for (const [name, token] of [
    [room, undefined],
    [room, stranger.token],
    [room, 'forged'],
    [`${room}_transient_1_2`, owner.token],
    [room + 'x'.repeat(200), owner.token],
  ] as const) {
    expect((await join(relayUrl, name, token)).frames).toEqual([]);
  }
  const actorsFor = async (user: TestUser) =>
    (await user.fetch(`${relayHttpUrl}/currentActors/${room}`)).json();
  expect(await Promise.all([owner, stranger, anonymous].map(actorsFor))).toEqual([[1], [], []]);
});

test('members are disconnected when they sign out, or when their account or the space is gone', async () => {
  let time = Date.now();
  const { url, relayUrl, owner, stranger, room } = await startSpace('PUBLIC', () => time);
  const leaver = await signIn(url, 'leaver');
  const again = () => signInByEmail(url, 'owner@example.com');
  const closed: string[] = [];
  const credentials = { method: 'POST', body: '{"email":"owner@example.com"}' };
  const tablet = await (await fetch(`${url}/identity/google`, credentials)).json();
  const users = {
    owner,
    'another device': await again(),
    tablet: visitor(url, tablet.accessToken),
    stranger,
    leaver,
    anonymous: visitor(url),
  };
  for (const [name, { token }] of Object.entries(users)) {
    const { socket } = await join(relayUrl, room, token);
    socket.on('close', (code) => closed.push(`${name} ${code}`));
  }
  const setPrivacy = async (privacy: string) => {
    const id = room.split('_')[1];
    // Signs in afresh each time, since by then the owner's earlier sessions have been signed out.
    await (await again()).graphql('mutation($input: SpaceUpdate!) { updateSpace(input: $input) { id } }', {
      input: { id, privacy },
    });
  };
  const identity = (operation: string, input: object) => {
    const headers = { 'X-Amz-Target': `AWSCognitoIdentityProviderService.${operation}` };
    return fetch(`${url}/identity`, { method: 'POST', headers, body: JSON.stringify(input) });
  };
  // The steps build on each other: each lists only the sockets that it closes itself, and those
  // closed earlier do not appear again.
  const steps: Array<[step: () => Promise<unknown>, closed: string[]]> = [
    [() => leaver.graphql('mutation { harakiri }'), ['leaver 4001']],
    [() => identity('RevokeToken', { Token: tablet.refreshToken }), ['tablet 4001']],
    [() => identity('GlobalSignOut', { AccessToken: owner.token }), ['another device 4001', 'owner 4001']],
    // Everybody's token has expired by now, which takes no rights away.
    [async () => (time += 2 * 60 * 60_000), []],
    [() => setPrivacy('PERSONAL'), []],
    [() => setPrivacy('PRIVATE'), ['anonymous 4001', 'stranger 4001']],
  ];
  for (const [index, [step, expected]] of steps.entries()) {
    closed.length = 0;
    await step();
    // Sorted because sockets closed by the same step may report in any order.
    await eventually(() => expect(closed.sort(), `step ${index}`).toEqual(expected));
  }
});

test('a snapshot passes from one member to another, and expires', async () => {
  let time = Date.now();
  const { relayUrl, owner, stranger, anonymous, room } = await startSpace('PUBLIC', () => time);
  // The owner becomes actors 1 and 3, the anonymous visitor 2. Key "1_3" therefore goes from owner
  // to owner, and "2_3" from visitor to owner.
  for (const user of [owner, anonymous, owner]) await join(relayUrl, room, user.token);
  const request = (user: TestUser, method: string, suffix: string, body?: string) =>
    user.fetch(`/api/layers/composer/blobs/${room}_transient_${suffix}`, { method, body });

  // The order matters: the first case stores the scene that the refused requests must leave
  // intact, and the last ones write, delete and then miss the same key.
  const cases: Array<[string, TestUser, string, string, string | undefined, number]> = [
    ['the donor writes', owner, 'PUT', '1_3', 'scene', 200],
    ['a visitor overwrites', anonymous, 'PUT', '1_3', 'forged', 403],
    ['a visitor deletes', anonymous, 'DELETE', '1_3', undefined, 403],
    ['an outsider reads', stranger, 'GET', '1_3', undefined, 403],
    ['an outsider writes as a visitor', stranger, 'PUT', '2_3', 'forged', 403],
    ['an absent donor', anonymous, 'PUT', '7_3', 'forged', 403],
    ['an absent recipient', anonymous, 'PUT', '2_7', 'forged', 403],
    ['a free-form key', anonymous, 'PUT', '2_3_more', 'forged', 400],
    ['a non-canonical actor number', anonymous, 'PUT', '02_3', 'forged', 400],
    ['a visitor exceeds the size limit', anonymous, 'PUT', '2_3', 'x'.repeat(2e6), 413],
    ['a visitor writes its own', anonymous, 'PUT', '2_3', 'presence', 200],
    ['the recipient deletes', owner, 'DELETE', '2_3', undefined, 200],
    ['a deleted snapshot', owner, 'GET', '2_3', undefined, 404],
  ];
  for (const [title, user, method, suffix, body, status] of cases) {
    expect((await request(user, method, suffix, body)).status, title).toBe(status);
  }
  expect(await (await request(owner, 'GET', '1_3')).text()).toBe('scene');
  // Exactly the lifetime. A snapshot is kept only while its expiry lies in the future, so it is
  // gone at this very moment.
  time += 3 * 60_000;
  expect((await request(owner, 'GET', '1_3')).status).toBe(404);
});

test('the oldest snapshots are evicted for new ones', () => {
  // Each snapshot costs 10,000 + 1,024 bytes, so two fit (22,048) and three do not (33,072).
  // Writing "a" again moves it behind "b", which makes "b" the oldest when "c" arrives.
  const snapshots = new Snapshots(() => undefined, Date.now, 25_000);
  const keys = ['a', 'b', 'a', 'c'];
  for (const key of keys) snapshots.set(key, new Uint8Array(10_000));
  expect(keys.filter((key) => !snapshots.get(key))).toEqual(['b']);
});
