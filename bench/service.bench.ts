import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { Agent, request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buildSchema, graphql, print } from 'graphql';
import { WebSocket, WebSocketServer } from 'ws';
import { type RunningService, startService } from '../service/startService';
import { Store } from '../service/store/Store';
import { SpaceFeed } from '../src/data/documents/feed';
import { type Figure, timeAsync } from './Figure';

const ROUNDS = 400;
const PEOPLE = 16;
const MESSAGES_A_SECOND = 7;
const SECONDS = 3;

const middle = (times: number[]): number => times.sort((a, b) => a - b)[times.length >> 1] ?? 0;

async function withService<T>(
  fill: (store: Store) => void,
  work: (service: RunningService) => Promise<T>,
): Promise<T> {
  const dataFolder = mkdtempSync(join(tmpdir(), 'plenoro-bench-'));
  const store = new Store(dataFolder);
  store.transaction(() => fill(store));
  store.close();
  const service = await startService({ port: 0, dataFolder, empty: true });
  try {
    return await work(service);
  } finally {
    await service.close();
    rmSync(dataFolder, { recursive: true });
  }
}

/** Adds users, and spaces with likes and comments. */
function addSpaces(store: Store): void {
  const createdAt = store.time();
  const location = { latitude: 1, longitude: 2 };
  const people = ['one', 'two', 'three', 'four', 'five'];
  for (const id of people) store.insert('users', { id, username: id, firstName: id, createdAt });
  for (let i = 0; i < 25; i++) {
    const id = `space-${i}`;
    store.insert('spaces', {
      id,
      name: `Space ${i}`,
      caption: 'A place to look at for a while',
      creatorID: people[i % people.length],
      pointOfInterest: { id: 'place', name: 'Place', city: 'City', state: 'State', location },
      ...location,
      privacy: 'PUBLIC',
      state: 'SPACE_COMPLETE',
      createdAt,
      updatedAt: createdAt,
    });
    for (const creatorID of people) {
      store.insert('likes', {
        id: `${id}-like-${creatorID}`,
        objectID: id,
        target: 'SPACE',
        creatorID,
        createdAt,
      });
      store.insert('comments', { id: `${id}-${creatorID}`, spaceID: id, creatorID, text: 'Nice', createdAt });
    }
  }
}

function post(url: string, body: string, agent: Agent): Promise<string> {
  return new Promise((resolve, reject) => {
    const sent = request(url, { method: 'POST', agent }, (answer) => {
      let text = '';
      answer.setEncoding('utf8');
      answer.on('data', (part) => {
        text += part;
      });
      answer.on('end', () => resolve(text));
    });
    sent.on('error', reject);
    sent.end(body);
  });
}

/** Each client sends at its own rate; measures the latency of every delivery. */
async function talk(
  sockets: WebSocket[],
  wrap: (content: number) => object,
  read: (frame: string) => number,
) {
  const times: number[] = [];
  for (const socket of sockets) {
    socket.on('message', (data) => {
      const sentAt = read(String(data));
      if (sentAt) times.push(performance.now() - sentAt);
    });
  }
  const count = MESSAGES_A_SECOND * SECONDS;
  await Promise.all(
    sockets.map(async (socket, at) => {
      await new Promise((done) => setTimeout(done, (at * 1000) / MESSAGES_A_SECOND / sockets.length));
      for (let i = 0; i < count; i++) {
        socket.send(JSON.stringify(wrap(performance.now())));
        await new Promise((done) => setTimeout(done, 1000 / MESSAGES_A_SECOND));
      }
    }),
  );
  return { times, sent: count * sockets.length };
}

const connect = async (url: string): Promise<WebSocket> => {
  const socket = new WebSocket(url);
  await new Promise((done) => socket.once('open', done));
  return socket;
};

export const figures: Figure[] = [
  {
    name: 'Feed of 10 spaces from the service (floor: bare graphql)',
    run: () =>
      withService(addSpaces, async ({ url }) => {
        const source = print(SpaceFeed);
        const variableValues = { filters: { type: 'LATEST', first: 10 } };
        const body = JSON.stringify({ query: source, variables: variableValues });
        const agent = new Agent({ keepAlive: true });
        const answer = await post(`${url}/graphql`, body, agent);

        const schema = buildSchema(
          readFileSync(new URL('../service/schema.graphql', import.meta.url), 'utf8'),
        );
        const rootValue = JSON.parse(answer).data;
        return {
          floorMs: await timeAsync(() => graphql({ schema, source, rootValue, variableValues }), ROUNDS),
          ms: await timeAsync(() => post(`${url}/graphql`, body, agent), ROUNDS),
          note: `${(answer.length / 1024).toFixed(1)} KB`,
        };
      }),
  },
  {
    name: `Room of ${PEOPLE}, ${MESSAGES_A_SECOND} messages a second each (floor: an echo)`,
    run: () =>
      withService(
        () => {},
        async ({ relayUrl }) => {
          const people = await Promise.all(Array.from({ length: PEOPLE }, () => connect(relayUrl)));
          for (const socket of people) socket.send('{"kind":0,"room":"bench"}');
          await new Promise((done) => people.at(-1)?.once('message', done));
          const { times, sent } = await talk(
            people,
            (content) => ({ kind: 1, content }),
            (frame) => (frame.startsWith('{"kind":1') ? JSON.parse(frame).content : 0),
          );
          for (const socket of people) socket.terminate();

          const echo = new WebSocketServer({ port: 0 });
          echo.on('connection', (socket) => socket.on('message', (data) => socket.send(String(data))));
          const address = echo.address() as { port: number };
          const lone = [await connect(`ws://localhost:${address.port}`)];
          const floor = await talk(
            lone,
            (sentAt) => ({ sentAt }),
            (frame) => JSON.parse(frame).sentAt,
          );
          for (const socket of lone) socket.terminate();
          echo.close();
          return {
            ms: middle(times),
            floorMs: middle(floor.times),
            note: `${times.length} of ${sent * PEOPLE} arrived`,
          };
        },
      ),
  },
];
