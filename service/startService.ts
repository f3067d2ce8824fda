import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { resolve } from 'node:path';
import { HttpFailure } from './http/HttpFailure';
import { listen } from './http/listen';
import { json, type Reply, send } from './http/Reply';
import { Router } from './http/Router';
import { WebApp } from './http/WebApp';

export interface ServiceOptions {
  /** 0 takes any free port; so do the two of the relay. */
  port?: number;
  /** The address to listen on. Only this machine reaches the service unless told otherwise. */
  host?: string;
  relayPort?: number;
  relayHttpPort?: number;
  /** Where the database and the uploaded files live. */
  dataFolder?: string;
  /** The built web app. */
  webFolder?: string;
  log?(line: string): void;
}

export interface RunningService {
  url: string;
  close(): Promise<void>;
}

const CORS = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Expose-Headers': 'ETag, Content-Range, Accept-Ranges, Content-Length',
};

export async function startService(options: ServiceOptions = {}): Promise<RunningService> {
  const { port = 8080, host = '127.0.0.1', webFolder, log = () => {} } = options;
  const router = new Router();
  router.add({ 'GET /health': () => json({ status: 'ok' }) });
  const webApp = webFolder ? new WebApp(resolve(webFolder)) : undefined;

  async function answer(request: IncomingMessage): Promise<Reply> {
    if (request.method === 'OPTIONS') return preflight(request);
    const url = new URL(request.url ?? '/', 'http://localhost');
    const route = router.find(request.method ?? 'GET', url.pathname);
    if (route) return route.handler({ request, url, params: route.params });
    const page =
      request.method === 'GET' || request.method === 'HEAD'
        ? await webApp?.get(request, url.pathname)
        : undefined;
    if (page) return page;
    throw new HttpFailure(404, 'There is nothing at this address.');
  }

  const server = createServer((request, response) => {
    answer(request)
      .catch((error: unknown) => refuse(error, log))
      .then((reply) => send(request, response, { ...reply, headers: { ...CORS, ...reply.headers } }))
      .catch((error: unknown) => breakOff(response, error, log));
  });

  const url = await listen(server, port, host);
  webApp?.warm().catch((error: unknown) => log(`The web app could not be packed: ${String(error)}`));
  return {
    url,
    async close() {
      server.closeAllConnections();
      await new Promise((done) => server.close(done));
    },
  };
}

const preflight = (request: IncomingMessage): Reply => ({
  status: 204,
  headers: {
    'Access-Control-Allow-Methods': 'GET, HEAD, POST, PUT, DELETE',
    'Access-Control-Allow-Headers': request.headers['access-control-request-headers'] ?? '*',
    'Access-Control-Max-Age': '86400',
  },
});

function refuse(error: unknown, log: (line: string) => void): Reply {
  if (error instanceof HttpFailure) {
    const reply = json({ message: error.message }, error.status);
    return { ...reply, headers: { ...reply.headers, ...error.headers } };
  }
  log(error instanceof Error ? (error.stack ?? error.message) : String(error));
  return json({ message: 'The service failed to answer. Its log says why.' }, 500);
}

/** The answer is already under way, so all that is left is to end it where it stands. */
function breakOff(response: ServerResponse, error: unknown, log: (line: string) => void): void {
  response.destroy();
  const { code } = error as NodeJS.ErrnoException;
  if (code !== 'ERR_STREAM_PREMATURE_CLOSE') log(`An answer broke off: ${String(error)}`);
}
