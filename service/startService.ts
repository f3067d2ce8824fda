/*
 * Assembles the whole service and runs it as one HTTP server plus a relay. `startService` locks
 * the data folder, then `startInFolder` builds the stores, routes and relay on top of it, binds
 * the ports, tidies and seeds the data, and starts background processing. Each request goes
 * through `handle`, which tries the routes first and the web app second; errors become JSON
 * responses on the way out. The database, the switches and the relay are shared by the parts that
 * receive them, so shutdown closes the database last and then gives up the lock.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { googleRoutes } from './devInbox/googleRoutes';
import { inboxRoutes } from './devInbox/inboxRoutes';
import { RequestError } from './errors';
import { Api } from './graphql/Api';
import { graphqlRoutes } from './graphql/routes';
import { AllowedHosts } from './http/AllowedHosts';
import { HttpError } from './http/HttpError';
import { type HttpResponse, json, send } from './http/HttpResponse';
import { listen } from './http/listen';
import { Router } from './http/Router';
import { WebApp } from './http/WebApp';
import { Accounts } from './identity/Accounts';
import { Authenticator } from './identity/Authenticator';
import { cognitoRoutes } from './identity/cognito';
import { accountRemover } from './identity/removeAccount';
import { Tokens } from './identity/Tokens';
import { Blobs } from './objects/Blobs';
import { NoteMedia } from './objects/NoteMedia';
import { ObjectStore } from './objects/ObjectStore';
import { UrlSigner } from './objects/UrlSigner';
import { Captures } from './processing/Captures';
import { Processing, type Switches } from './processing/Processing';
import { Relay } from './relay/Relay';
import { RoomRights } from './relay/roomAccess';
import { baseMapRoutes } from './rest/baseMap';
import { blobRoutes } from './rest/blobs';
import { gameRoutes } from './rest/game';
import { legalRoutes } from './rest/legal';
import { mapRoutes } from './rest/maps';
import { mediaRoutes } from './rest/media';
import { placeSearchRoutes } from './rest/placeSearch';
import { uploadRoutes } from './rest/uploads';
import { seed } from './seed';
import { writeNoteImages } from './seed/notes';
import { deleteData } from './store/deleteData';
import { FeedRanking } from './store/FeedRanking';
import { lockFolder } from './store/lockFolder.mjs';
import { Store } from './store/Store';

export interface ServiceOptions {
  /** 0 picks a free port, for the relay too unless its ports are given. */
  port?: number;
  /** The interface to listen on. Defaults to loopback. */
  host?: string;
  /** Hostnames to respond to, besides loopback names, IP literals and `host`. */
  allowedHosts?: string[];
  /**
   * If left out, it is 8088, or a free port when `port` is 0.
   */
  relayPort?: number;
  /**
   * Follows the same rule as `relayPort`, with 8089.
   */
  relayHttpPort?: number;
  /** The folder for the database and the uploaded files. */
  dataFolder?: string;
  /** Deletes the existing data first. */
  fresh?: boolean;
  /** The built web app. */
  webFolder?: string;
  log?(line: string): void;
  /** Skips seeding the sample users and spaces. */
  empty?: boolean;
  /** Duration of each simulated processing step, in milliseconds. */
  stepTime?: number;
  /** The time that remuxing a small video may take, in milliseconds. */
  remuxTimeout?: number;
  /** The current time in milliseconds. */
  now?(): number;
}

export interface RunningService {
  url: string;
  /** The relay's WebSocket URL and the HTTP URL of its actor lists. */
  relayUrl: string;
  relayHttpUrl: string;
  /**
   * Drops open connections, stops the background work and unlocks the data folder, after which
   * another service can use it.
   */
  close(): Promise<void>;
}

/** Placeholder base for parsing request paths. */
const BASE = 'http://localhost';

const CORS = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Expose-Headers': 'ETag, Content-Range, Accept-Ranges, Content-Length',
};

/** Starts the service, and keeps its data folder locked until it is closed. */
export async function startService(options: ServiceOptions = {}): Promise<RunningService> {
  const folder = resolve(options.dataFolder ?? '.data');
  const unlock = lockFolder(folder);
  if (!unlock)
    throw new Error(`The data in ${folder} is in use by another process. Set another DATA_FOLDER.`);
  try {
    const service = await startInFolder(folder, options);
    // `finally` releases the lock even if closing fails, and still passes the failure on.
    // Unlocking earlier would let another process open a database that is still in use here.
    return { ...service, close: () => service.close().finally(unlock) };
  } catch (error) {
    // Without this, a failed start would keep the folder locked for as long as the process lives.
    unlock();
    throw error;
  }
}

async function startInFolder(folder: string, options: ServiceOptions): Promise<RunningService> {
  const { port = 8080, host = '127.0.0.1' } = options;
  // `port && 8088` yields 0 for port 0 and 8088 for any other port: with 0 the relay gets free
  // ports too, while 9000 gives 8088 and 8089.
  const { relayPort = port && 8088, relayHttpPort = port && 8089 } = options;
  const { fresh, webFolder, empty, stepTime = 2500, now, log = () => {} } = options;
  // Must come after the lock is taken and before `Store` opens the database in this folder.
  if (fresh) deleteData(folder);

  const store = new Store(folder, now);
  const hosts = new AllowedHosts([host, ...(options.allowedHosts ?? [])]);
  const ranking = new FeedRanking(store, log);
  const objects = new ObjectStore(join(folder, 'objects'));
  const signer = new UrlSigner(store);
  const noteMedia = new NoteMedia(objects, signer);
  const blobs = new Blobs(store, objects);
  const captures = new Captures(objects, options.remuxTimeout ?? 30_000);
  // One mutable object, handed to the processing, the upload routes and the inbox routes. Passing
  // a copy to one of them would cut it off from changes made by the others.
  const switches: Switches = {
    failCaptures: false,
    holdProcessing: false,
    slowUploads: false,
    failUploads: false,
  };
  const processing = new Processing(store, captures, switches, stepTime, log);
  const accounts = new Accounts(store);
  // `relay` is declared further down. That works because the arrow function reads it only when
  // called, so nothing may trigger it before the relay is constructed. The recheck waits for the
  // commit, so it isn't run halfway through a transaction.
  const onRightsLost = () => store.afterCommit(() => relay.recheckMembers());
  const tokens = new Tokens(store, onRightsLost);
  const removeAccount = accountRemover(store, objects, captures, noteMedia, blobs, onRightsLost);
  const authenticator = new Authenticator(store, tokens);
  const rights = new RoomRights(store, authenticator);
  const staticFolder = fileURLToPath(new URL('./static', import.meta.url));

  const relay = new Relay(hosts, rights, now);

  const router = new Router();
  // The route tables are merged by key, so if two of them define the same method and path, the
  // later one silently replaces the earlier.
  router.add({
    'GET /health': () => json({ status: 'ok' }),
    ...graphqlRoutes(
      store,
      new Api(processing, ranking, noteMedia, removeAccount, onRightsLost, log),
      authenticator,
    ),
    ...cognitoRoutes(store, accounts, tokens, removeAccount, hosts),
    ...googleRoutes(store, accounts, tokens),
    ...blobRoutes(blobs, rights, relay.snapshots, hosts),
    ...mapRoutes(store),
    ...uploadRoutes({ store, authenticator, objects, signer, noteMedia, processing, switches }),
    ...mediaRoutes(store, objects, captures, staticFolder),
    ...placeSearchRoutes(store),
    ...gameRoutes(store, hosts),
    ...legalRoutes(!!webFolder),
    ...baseMapRoutes(),
    ...inboxRoutes(store, switches, ranking, onRightsLost),
  });
  const webApp = webFolder ? new WebApp(resolve(webFolder)) : undefined;

  async function handle(request: IncomingMessage): Promise<HttpResponse> {
    // Comes first so that a request with a refused host gets neither a preflight answer nor a
    // route.
    hosts.requireHost(request);
    if (request.method === 'OPTIONS') return preflight(request);
    const path = request.url ?? '/';
    // `new URL` would throw a `TypeError`, which ends up as a 500. A path such as `//` can't be
    // parsed and gets a 400 this way.
    if (!URL.canParse(path, BASE)) throw new HttpError(400, 'The URL is malformed.');
    const url = new URL(path, BASE);
    const route = router.find(request.method ?? 'GET', url.pathname);
    if (route) return route.handler({ request, url, params: route.params });
    // Pages come after the routes, so a file in the web app can't shadow an API path. Without a
    // web folder the result is undefined and the request ends as a 404.
    const page =
      request.method === 'GET' || request.method === 'HEAD'
        ? await webApp?.get(request, url.pathname)
        : undefined;
    if (page) return page;
    throw new HttpError(404, 'Not found.');
  }

  // `handle` is async, so even an immediate throw in it arrives at the first `catch` and becomes a
  // response. The second `catch` handles failures while sending.
  const server = createServer((request, response) => {
    handle(request)
      .catch((error: unknown) => {
        // Drain the body, or a client that is still uploading never sees the response.
        request.resume();
        return errorResponse(error, log);
      })
      .then((result) => send(request, response, withCors(result)))
      .catch((error: unknown) => abortResponse(response, error, log));
  });

  // Allow slow uploads, and outlast the browser's keep-alive timeout.
  server.requestTimeout = 60 * 60_000;
  server.keepAliveTimeout = 65_000;
  // `server.close` waits for open connections, so they are cut first. It also calls back, with an
  // error, if the server never listened, which lets this function finish after a failed start. The
  // store goes last because the other parts may use it until they have stopped.
  const close = async () => {
    server.closeAllConnections();
    await Promise.all([
      ranking.close(),
      processing.close(),
      relay.close(),
      new Promise((done) => server.close(done)),
    ]);
    store.close();
  };
  let urls: { url: string; relayUrl: string; relayHttpUrl: string };
  // The ports are bound before any files are removed or samples written, so a port in use stops
  // the start before the data is touched.
  try {
    urls = {
      url: await listen(server, port, host),
      ...(await relay.open({ port: relayPort, httpPort: relayHttpPort, host })),
    };
    objects.removePartialWrites();
    blobs.removeUnusedFiles();
    if (!empty && !store.get('SELECT 1 FROM users')) {
      // All or nothing: a half-seeded database would already contain users, and the check above
      // would skip seeding on the next start.
      store.transaction(() => seed(store));
      await writeNoteImages(objects, noteMedia);
    }
  } catch (error) {
    await close();
    throw error;
  }
  // Placed after the `try` so that processing begins only once cleanup and seeding are done.
  processing.scheduleWork();
  // Not awaited: the service is ready without it, and a failure is only logged.
  webApp?.warm().catch((error: unknown) => log(`The web app could not be compressed: ${String(error)}`));
  return { ...urls, close };
}

/**
 * Only an explicit `false` turns the headers off; leaving `cors` undefined keeps them. Headers set
 * by the route win over the defaults.
 */
const withCors = (result: HttpResponse): HttpResponse =>
  result.cors === false ? result : { ...result, headers: { ...CORS, ...result.headers } };

/**
 * Answers for any path, existing or not, since `handle` returns it before looking for a route. The
 * requested headers are echoed back, and browsers may cache the answer for 86,400 seconds, one
 * day. The allowed origin is added later by `withCors`.
 */
const preflight = (request: IncomingMessage): HttpResponse => ({
  status: 204,
  headers: {
    'Access-Control-Allow-Methods': 'GET, HEAD, POST, PUT, DELETE',
    'Access-Control-Allow-Headers': request.headers['access-control-request-headers'] ?? '*',
    'Access-Control-Max-Age': '86400',
  },
});

function errorResponse(error: unknown, log: (line: string) => void): HttpResponse {
  if (error instanceof RequestError) {
    // Kinds other than `VALIDATION` are all reported as 403.
    return json({ message: error.message }, error.kind === 'VALIDATION' ? 400 : 403);
  }
  if (error instanceof HttpError) {
    const result = json({ message: error.message }, error.status);
    // The error's own headers are spread last, so they override those from `json`.
    return { ...result, headers: { ...result.headers, ...error.headers } };
  }
  // A client that disconnected is not worth logging.
  const { code, stack } = error as NodeJS.ErrnoException;
  // A thrown value that isn't an `Error` has no stack, so its string form is logged. The client
  // gets only the general message below.
  if (code !== 'ECONNRESET') log(stack ?? String(error));
  return json({ message: 'Internal error. See the service log.' }, 500);
}

/** The headers are already sent, so the only way to signal failure is to drop the connection. */
function abortResponse(response: ServerResponse, error: unknown, log: (line: string) => void): void {
  response.destroy();
  const { code } = error as NodeJS.ErrnoException;
  // This code means that the client closed the connection before the response was complete, which
  // is ordinary, for example when a video is skipped.
  if (code !== 'ERR_STREAM_PREMATURE_CLOSE') log(`A response was aborted: ${String(error)}`);
}
