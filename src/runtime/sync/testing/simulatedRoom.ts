import { EventEmitter } from 'node:events';
import { vi } from 'vitest';
import type { WebSocket } from 'ws';
import { sockets } from '#/platform/sockets';
import type { Sockets } from '#/platform/sockets/types';
import { replace } from '#/platform/testing/replace';
import { Relay } from '../../../../service/relay/Relay';
import type { RoomRights } from '../../../../service/relay/roomAccess';
import { onCleanup } from '../../../../service/testing/testService';
import { NoSuchKeyError } from '../../errors/NoSuchKeyError';
import type { KeyValueStore } from '../KeyValueStore';
import { MasterProtocols } from '../NetworkTransport';
import { RelayNetworkTransport } from '../RelayNetworkTransport';
import { Participant } from './Participant';

const ROOM = 'room';

/** The relay's end of a connection within this process. */
class ServerSocket extends EventEmitter {
  readonly OPEN = 1;
  readyState = 1;
  readonly bufferedAmount = 0;

  constructor(
    private readonly onSend: (text: string) => void,
    private readonly onClose: (code?: number) => void,
  ) {
    super();
  }

  send(data: string | Buffer): void {
    if (this.readyState === 1) this.onSend(String(data));
  }

  close(code?: number): void {
    if (this.readyState !== 1) return;
    this.readyState = 3;
    this.emit('close');
    this.onClose(code);
  }

  terminate(): void {
    this.close();
  }

  pause(): void {}
  resume(): void {}
}

/** The real relay with a store in memory. All timers are simulated, so that a random test can be repeated exactly. */
export function simulateRoom(wrap = (open: Sockets['open']) => open) {
  vi.useFakeTimers({
    now: Date.UTC(2030, 0),
    toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
  });
  const rights = {
    check: async (_room: string, token?: string) => ({
      userID: token ?? '',
      sessionID: '',
      isEditor: token === 'editor',
      isSpace: true,
    }),
  } as unknown as RoomRights;
  const relay = new Relay({ allowsOrigin: () => true } as never, rights);
  onCleanup(async () => {
    await relay.close().catch(() => {});
    vi.useRealTimers();
  });
  const open: Sockets['open'] = async (_url, { onText, onClose }) => {
    const server = new ServerSocket(onText, onClose);
    relay.accept(server as unknown as WebSocket);
    return {
      send: (text) => void (server.readyState === 1 && server.emit('message', Buffer.from(text), false)),
      close: () => server.close(),
    };
  };
  replace(sockets, { open: wrap(open) });

  let stored: string | undefined;
  let version = 0;
  const storeOf = (token: string): Required<KeyValueStore> => ({
    async get(key) {
      if (key === ROOM) {
        if (stored === undefined) throw new NoSuchKeyError(key);
        return stored;
      }
      relay.snapshots.authorizeRead(key, token);
      const value = relay.snapshots.get(key);
      if (!value) throw new NoSuchKeyError(key);
      return String(value);
    },
    async set(key, value) {
      if (key === ROOM) {
        stored = value;
        version++;
      } else {
        relay.snapshots.authorizeWrite(key, token);
        relay.snapshots.set(key, Buffer.from(value));
      }
    },
    async delete(key) {
      relay.snapshots.authorizeRead(key, token);
      relay.snapshots.delete(key);
    },
    async read(_key, known) {
      return known === String(version) ? null : { value: stored, version: String(version) };
    },
    async replace(_key, value, base) {
      if (base !== String(version)) return null;
      stored = value;
      return String(++version);
    },
    getTokenFor: async () => token,
  });
  const join = async (kvs: KeyValueStore) => {
    const transport = new RelayNetworkTransport(MasterProtocols.Automatic)
      .setIP('relay')
      .setTokenProvider((url) => kvs.getTokenFor?.(url));
    onCleanup(() => transport.destroy());
    try {
      return await new Participant(transport, kvs).join(ROOM);
    } catch {
      transport.destroy();
      return null;
    }
  };
  return { room: ROOM, storeOf, join };
}
