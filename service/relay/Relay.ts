import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { type WebSocket, WebSocketServer } from 'ws';
import type { AllowedHosts } from '../http/AllowedHosts';
import { hasManyValues } from '../http/body';
import { listen } from '../http/listen';
import type { RoomAccess, RoomRights } from './roomAccess';
import { SNAPSHOT_MARKER, Snapshots } from './Snapshots';

interface Member extends RoomAccess {
  socket: WebSocket;
  room: Room;
  actorNumber: number;
}

interface Room {
  name: string;
  members: Map<number, Member>;
  lastNumber: number;
}

const KB = 1024;
const MB = 1024 * KB;
const MAX_FRAME_BYTES = 16 * MB;
/** A client that falls this far behind is disconnected. */
const MAX_BUFFERED_BYTES = 64 * MB;
const MAX_BYTES_PER_SECOND = 4 * MB;
/** Charged per frame, so that the number of tiny ones is limited too. */
const FRAME_OVERHEAD_BYTES = KB;

// The limits for everyone but editors.
const MAX_VISITOR_FRAME_BYTES = 64 * KB;
const MAX_VISITOR_BYTES_PER_SECOND = 128 * KB;
/** A client that falls this far behind misses visitors' messages, so that they cannot disconnect it. */
const MAX_BUFFERED_BYTES_FOR_VISITORS = 16 * MB;

const HEARTBEAT_MS = 15_000;
const MAX_ROOM_NAME_LENGTH = 200;
/** WebSocket close codes. */
const MALFORMED = 1007;
const POLICY_VIOLATION = 1008;
const TOO_BIG = 1009;
const JOIN_AGAIN = 4001;
/** A visitor's entity ids contain the number. Those of editors contain a greater one. */
const MAX_ACTOR_NUMBER = 0x1fff;

export interface RelayOptions {
  port: number;
  httpPort: number;
  host: string;
}

/**
 * Live rooms. Every message is forwarded to all members in one order, the sender included, and marked if it comes from
 * an editor. The receivers decide what to accept.
 */
export class Relay {
  private readonly rooms = new Map<string, Room>();
  private readonly socketHttp = createServer((_, response) => response.writeHead(426).end());
  private readonly sockets = new WebSocketServer({
    server: this.socketHttp,
    maxPayload: MAX_FRAME_BYTES,
    // Browsers do not apply the same-origin policy to WebSockets.
    verifyClient: ({ req }: { req: IncomingMessage }) => this.hosts.allowsOrigin(req),
  });
  private readonly http = createServer((request, response) => this.serveActors(request, response));
  private readonly alive = new WeakSet<WebSocket>();
  private readonly heartbeat = setInterval(() => {
    this.dropDeadSockets();
    this.snapshots.evict();
  }, HEARTBEAT_MS);
  readonly snapshots: Snapshots;

  constructor(
    private readonly hosts: AllowedHosts,
    private readonly rights: RoomRights,
    now?: () => number,
    private readonly maxActorNumber = MAX_ACTOR_NUMBER,
  ) {
    this.snapshots = new Snapshots((room, actor) => this.rooms.get(room)?.members.get(actor), now);
  }

  async open({ port, httpPort, host }: RelayOptions): Promise<{ relayUrl: string; relayHttpUrl: string }> {
    this.sockets.on('connection', (socket) => this.accept(socket));
    // Port errors are reported by `listen`.
    this.sockets.on('error', () => {});
    const relayUrl = (await listen(this.socketHttp, port, host, 'RELAY_PORT')).replace('http', 'ws');
    return { relayUrl, relayHttpUrl: await listen(this.http, httpPort, host, 'RELAY_HTTP_PORT') };
  }

  /** Closes the members whose rights have shrunk. They may join again with what is left. */
  recheckMembers(): void {
    for (const room of this.rooms.values()) {
      for (const member of room.members.values()) {
        if (this.rights.haveShrunk(member, room.name)) this.dismiss(member, 'Your rights have changed.');
      }
    }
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

  accept(socket: WebSocket): void {
    let member: Member | undefined;
    /** The join whose token is being checked. A later frame or a close supersedes it. */
    let pending: Frame | undefined;
    const leave = () => {
      if (member) this.leave(member);
      member = undefined;
      pending = undefined;
    };
    const join = async (frame: Frame, name: string) => {
      leave();
      pending = frame;
      const access = await this.admit(name, typeof frame.token === 'string' ? frame.token : undefined);
      if (pending !== frame) return;
      if (access) member = this.join(socket, name, access);
      else socket.close(POLICY_VIOLATION, 'You may not join this room.');
    };
    const limitRate = createRateLimit(socket);
    const receive = (frame: Frame) => {
      if (frame.kind === 0 && typeof frame.room === 'string') {
        join(frame, frame.room);
      } else if (frame.kind === 1 && member) {
        const { isEditor, actorNumber } = member;
        const message = { kind: 1, fromActor: actorNumber, ...editorFlag(member), content: frame.content };
        send(member.room, message, isEditor ? MAX_BUFFERED_BYTES : MAX_BUFFERED_BYTES_FOR_VISITORS);
      } else if (frame.kind === 2) {
        leave();
      }
    };
    this.alive.add(socket);
    socket.on('pong', () => this.alive.add(socket));
    // The socket closes itself after a protocol error.
    socket.on('error', () => {});
    socket.on('close', leave);
    socket.on('message', (data: Buffer, isBinary) => {
      // A socket that is closing still delivers messages.
      if (socket.readyState !== socket.OPEN) return;
      const isEditor = member?.isEditor;
      if (!isEditor && data.length > MAX_VISITOR_FRAME_BYTES) {
        socket.close(TOO_BIG, 'Only editors may send large frames.');
        return;
      }
      limitRate(data.length, isEditor ? MAX_BYTES_PER_SECOND : MAX_VISITOR_BYTES_PER_SECOND);
      // The app sends the content of a message as one string.
      if (hasManyValues(data)) {
        socket.close(TOO_BIG, 'A frame may have 1,000 values.');
        return;
      }
      try {
        receive(readFrame(isBinary ? '' : String(data)));
      } catch {
        // Not a frame, or its content is nested too deeply to be serialized again.
        socket.close(MALFORMED, 'A frame is a JSON object with a kind.');
      }
    });
  }

  /** Resolves to undefined for every kind of rejection, so that a draft is indistinguishable from a missing space. */
  private async admit(name: string, token: string | undefined): Promise<RoomAccess | undefined> {
    if (name.length > MAX_ROOM_NAME_LENGTH || name.includes(SNAPSHOT_MARKER)) return undefined;
    return this.rights.check(name, token).catch(() => undefined);
  }

  private join(socket: WebSocket, name: string, access: RoomAccess): Member {
    const old = this.rooms.get(name);
    // A visitor who joins again and again can use up all numbers within minutes.
    if (old?.lastNumber === this.maxActorNumber) {
      for (const member of old.members.values()) this.dismiss(member, 'The room has restarted.');
    }
    const room: Room = this.rooms.get(name) ?? { name, members: new Map(), lastNumber: 0 };
    this.rooms.set(name, room);
    // Numbers are not reused while the room exists, so a lower number means an earlier arrival.
    const actorNumber = ++room.lastNumber;
    const member: Member = { ...access, socket, room, actorNumber };
    room.members.set(actorNumber, member);
    const actors = [...room.members.keys()];
    const editors = actors.filter((actor) => room.members.get(actor)?.isEditor);
    socket.send(JSON.stringify({ kind: 0, actorNumber, actors, editors }));
    send(room, { kind: 2, ev: 'ACTOR_JOINED', actorNumber, ...editorFlag(member) });
    return member;
  }

  private dismiss(member: Member, reason: string): void {
    member.socket.close(JOIN_AGAIN, `${reason} Join again.`);
    this.leave(member);
  }

  private leave(member: Member): void {
    const { room, actorNumber } = member;
    if (!room.members.delete(actorNumber)) return;
    send(room, { kind: 2, ev: 'ACTOR_LEFT', actorNumber, ...editorFlag(member) });
    if (room.members.size === 0) this.rooms.delete(room.name);
  }

  /** A room that the caller may not open appears empty. */
  private async serveActors(request: IncomingMessage, response: ServerResponse): Promise<void> {
    try {
      this.hosts.requireHost(request);
    } catch (error) {
      response.writeHead(403, { 'Content-Type': 'application/json' });
      response.end(JSON.stringify({ message: (error as Error).message }));
      return;
    }
    const path = /^\/currentActors\/(.+)$/.exec(request.url ?? '')?.[1];
    // The name may or may not be percent-encoded.
    const name = path && (this.rooms.has(path) ? path : decode(path));
    const access = name && (await this.admit(name, request.headers.authorization));
    const actors = [...((name && access && this.rooms.get(name)?.members.keys()) || [])];
    response.writeHead(name ? 200 : 404, {
      'Content-Type': 'application/json',
      'Access-Control-Allow-Origin': '*',
      // The wildcard does not cover Authorization.
      'Access-Control-Allow-Headers': '*, Authorization',
    });
    response.end(JSON.stringify(name ? actors : { message: 'Not found.' }));
  }

  /** A device that has lost its connection does not close the socket; it just stops responding to pings. */
  private dropDeadSockets(): void {
    for (const socket of this.sockets.clients) {
      if (!this.alive.delete(socket)) socket.terminate();
      else socket.ping();
    }
  }
}

interface Frame {
  kind: unknown;
  room?: unknown;
  token?: unknown;
  content?: unknown;
}

function readFrame(json: string): Frame {
  const frame: unknown = JSON.parse(json);
  if (typeof frame === 'object' && frame !== null && 'kind' in frame) return frame;
  throw new SyntaxError('The frame has no kind.');
}

function decode(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}

/** Returns a function that counts a received frame. Beyond the limit, the socket is not read until the next second. */
function createRateLimit(socket: WebSocket): (bytes: number, maxPerSecond: number) => void {
  let received = 0;
  const restart = () => {
    received = 0;
    socket.resume();
  };
  return (bytes, maxPerSecond) => {
    if (received === 0) setTimeout(restart, 1000);
    received += bytes + FRAME_OVERHEAD_BYTES;
    if (received > maxPerSecond) socket.pause();
  };
}

const editorFlag = ({ isEditor }: Member) => (isEditor ? { editor: true } : {});

/** Skips the members that are further behind than `maxBuffered`. */
function send(room: Room, frame: object, maxBuffered = MAX_BUFFERED_BYTES): void {
  const bytes = Buffer.from(JSON.stringify(frame));
  for (const { socket } of room.members.values()) {
    if (socket.bufferedAmount > MAX_BUFFERED_BYTES) socket.terminate();
    else if (socket.bufferedAmount <= maxBuffered) socket.send(bytes, { binary: false });
  }
}
