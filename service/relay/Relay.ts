import { createServer, type IncomingMessage } from 'node:http';
import { type WebSocket, WebSocketServer } from 'ws';
import { AllowedHosts } from '../http/AllowedHosts';
import { listen } from '../http/listen';

interface Member {
  socket: WebSocket;
  room: Room;
  actorNumber: number;
}

interface Room {
  name: string;
  members: Map<number, Member>;
  lastNumber: number;
}

const MB = 1024 * 1024;
const LARGEST_FRAME = 16 * MB;
/** What may wait for somebody who reads too slowly, before they lose the connection. */
const MOST_WAITING = 64 * MB;
const HEARTBEAT_MS = 15_000;

export interface RelayOptions {
  port: number;
  httpPort: number;
  host: string;
}

/**
 * Live rooms: whatever one person sends reaches everybody in the room, the sender included. Who reads what is
 * decided by those who receive it.
 */
export class Relay {
  private readonly rooms = new Map<string, Room>();
  private readonly socketHttp = createServer((_, response) => response.writeHead(426).end());
  private readonly sockets = new WebSocketServer({
    server: this.socketHttp,
    maxPayload: LARGEST_FRAME,
    // Browsers do not apply the same-origin policy to WebSockets.
    verifyClient: ({ req }: { req: IncomingMessage }) => this.hosts.allowsOrigin(req),
  });
  private readonly http = createServer((request, response) => {
    const name = /^\/currentActors\/(.+)$/.exec(request.url ?? '')?.[1];
    response.writeHead(name ? 200 : 404, {
      'Content-Type': 'application/json',
      'Access-Control-Allow-Origin': '*',
      'Access-Control-Allow-Headers': '*',
    });
    response.end(
      JSON.stringify(name ? this.actorsOf(name) : { message: 'There is nothing at this address.' }),
    );
  });
  private readonly alive = new WeakSet<WebSocket>();
  private readonly heartbeat = setInterval(() => this.dropDead(), HEARTBEAT_MS);

  constructor(private readonly hosts = new AllowedHosts()) {}

  async open({ port, httpPort, host }: RelayOptions): Promise<{ relayUrl: string; relayHttpUrl: string }> {
    this.sockets.on('connection', (socket) => this.welcome(socket));
    // `listen` tells its caller what is wrong with the port.
    this.sockets.on('error', () => {});
    const relayUrl = (await listen(this.socketHttp, port, host, 'RELAY_PORT')).replace('http', 'ws');
    return { relayUrl, relayHttpUrl: await listen(this.http, httpPort, host, 'RELAY_HTTP_PORT') };
  }

  async close(): Promise<void> {
    clearInterval(this.heartbeat);
    for (const socket of this.sockets.clients) socket.terminate();
    this.http.closeAllConnections();
    this.socketHttp.closeAllConnections();
    await Promise.all(
      [this.http, this.socketHttp].map((server) => new Promise((done) => server.close(done))),
    );
  }

  private welcome(socket: WebSocket): void {
    let member: Member | undefined;
    const leave = () => {
      if (member) this.leave(member);
      member = undefined;
    };
    this.alive.add(socket);
    socket.on('pong', () => this.alive.add(socket));
    // The socket closes itself after a broken frame.
    socket.on('error', () => {});
    socket.on('close', leave);
    const receive = (frame: Frame) => {
      if (frame.kind === 0 && typeof frame.room === 'string') {
        leave();
        member = this.join(socket, frame.room);
      } else if (frame.kind === 1 && member) {
        send(member.room, { kind: 1, fromActor: member.actorNumber, content: frame.content });
      } else if (frame.kind === 2) {
        leave();
      }
    };
    socket.on('message', (data, isBinary) => {
      try {
        receive(readFrame(isBinary ? '' : String(data)));
      } catch {
        // It is no frame, or its content is nested too deeply to be written again.
        socket.close(1007, 'A frame is a JSON object with its kind.');
      }
    });
  }

  private join(socket: WebSocket, name: string): Member {
    const room = this.rooms.get(name) ?? { name, members: new Map(), lastNumber: 0 };
    this.rooms.set(name, room);
    // The first is number 1, which makes it the room's master. No number comes twice while somebody is there.
    const actorNumber = ++room.lastNumber;
    const member: Member = { socket, room, actorNumber };
    room.members.set(actorNumber, member);
    socket.send(JSON.stringify({ kind: 0, actorNumber }));
    send(room, { kind: 2, ev: 'ACTOR_JOINED', actorNumber });
    return member;
  }

  private leave({ room, actorNumber }: Member): void {
    room.members.delete(actorNumber);
    send(room, { kind: 2, ev: 'ACTOR_LEFT', actorNumber });
    if (room.members.size === 0) this.rooms.delete(room.name);
  }

  /** The name comes as it stands in the address, which the app does not encode but a browser may. */
  private actorsOf(name: string): number[] {
    let decoded = name;
    try {
      decoded = decodeURIComponent(name);
    } catch {
      // Then it was never encoded.
    }
    return [...((this.rooms.get(name) ?? this.rooms.get(decoded))?.members.keys() ?? [])];
  }

  /** A device that lost its connection says no farewell: it stops answering. */
  private dropDead(): void {
    for (const socket of this.sockets.clients) {
      if (!this.alive.delete(socket)) socket.terminate();
      else socket.ping();
    }
  }
}

interface Frame {
  kind: unknown;
  room?: unknown;
  content?: unknown;
}

function readFrame(text: string): Frame {
  const frame: unknown = JSON.parse(text);
  if (typeof frame === 'object' && frame !== null && 'kind' in frame) return frame;
  throw new SyntaxError('There is no kind.');
}

function send(room: Room, frame: object): void {
  const bytes = Buffer.from(JSON.stringify(frame));
  for (const { socket } of room.members.values()) {
    if (socket.bufferedAmount > MOST_WAITING) socket.terminate();
    else socket.send(bytes, { binary: false });
  }
}
