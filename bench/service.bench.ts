import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { Agent, request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buildSchema, graphql, print } from 'graphql';
import { WebSocket, WebSocketServer } from 'ws';
import { type RunningService, startService } from '../service/startService';
import { Store } from '../service/store/Store';
import { SpaceFeed } from '../src/data/documents/feed';
import { type Benchmark, median, timeAsync } from './Benchmark';

const ROUNDS = 400;
const USERS = 16;
const MESSAGES_PER_SECOND = 7;
const SECONDS = 3;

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
  const users = ['one', 'two', 'three', 'four', 'five'];
  for (const id of users) store.insert('users', { id, username: id, firstName: id, createdAt });
  for (let i = 0; i < 25; i++) {
    const id = `space-${i}`;
    store.insert('spaces', {
      id,
      name: `Space ${i}`,
      caption: 'A place to look at for a while',
      creatorID: users[i % users.length],
      pointOfInterest: { id: 'place', name: 'Place', city: 'City', state: 'State', location },
      ...location,
      privacy: 'PUBLIC',
      state: 'SPACE_COMPLETE',
      createdAt,
      updatedAt: createdAt,
    });
    for (const creatorID of users) {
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
    const sent = request(url, { method: 'POST', agent }, (response) => {
      let text = '';
      response.setEncoding('utf8');
      response.on('data', (chunk) => {
        text += chunk;
      });
      response.on('end', () => resolve(text));
    });
    sent.on('error', reject);
    sent.end(body);
  });
}

/** Each client sends at its own rate; measures the latency of every delivery. */
async function measureLatency(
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
  const count = MESSAGES_PER_SECOND * SECONDS;
  await Promise.all(
    sockets.map(async (socket, index) => {
      await new Promise((done) => setTimeout(done, (index * 1000) / MESSAGES_PER_SECOND / sockets.length));
      for (let i = 0; i < count; i++) {
        socket.send(JSON.stringify(wrap(performance.now())));
        await new Promise((done) => setTimeout(done, 1000 / MESSAGES_PER_SECOND));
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

export const benchmarks: Benchmark[] = [
  {
    name: 'Feed of 10 spaces from the service (baseline: bare graphql)',
    run: () =>
      withService(addSpaces, async ({ url }) => {
        const source = print(SpaceFeed);
        const variableValues = { filters: { type: 'LATEST', first: 10 } };
        const body = JSON.stringify({ query: source, variables: variableValues });
        const agent = new Agent({ keepAlive: true });
        const response = await post(`${url}/graphql`, body, agent);

        const schema = buildSchema(
          readFileSync(new URL('../service/schema.graphql', import.meta.url), 'utf8'),
        );
        const rootValue = JSON.parse(response).data;
        return {
          baselineMs: await timeAsync(() => graphql({ schema, source, rootValue, variableValues }), ROUNDS),
          ms: await timeAsync(() => post(`${url}/graphql`, body, agent), ROUNDS),
          note: `${(response.length / 1024).toFixed(1)} KB`,
        };
      }),
  },
  {
    name: `Room of ${USERS}, ${MESSAGES_PER_SECOND} messages per second each (baseline: an echo)`,
    run: () =>
      withService(
        () => {},
        async ({ relayUrl }) => {
          const users = await Promise.all(Array.from({ length: USERS }, () => connect(relayUrl)));
          for (const socket of users) socket.send('{"kind":0,"room":"bench"}');
          await new Promise((done) => users.at(-1)?.once('message', done));
          const { times, sent } = await measureLatency(
            users,
            (content) => ({ kind: 1, content }),
            (frame) => (frame.startsWith('{"kind":1') ? JSON.parse(frame).content : 0),
          );
          for (const socket of users) socket.terminate();

          const echo = new WebSocketServer({ port: 0 });
          echo.on('connection', (socket) => socket.on('message', (data) => socket.send(String(data))));
          const address = echo.address() as { port: number };
          const echoClients = [await connect(`ws://localhost:${address.port}`)];
          const baseline = await measureLatency(
            echoClients,
            (sentAt) => ({ sentAt }),
            (frame) => JSON.parse(frame).sentAt,
          );
          for (const socket of echoClients) socket.terminate();
          echo.close();
          return {
            ms: median(times),
            baselineMs: median(baseline.times),
            note: `${times.length} of ${sent * USERS} arrived`,
          };
        },
      ),
  },
];
