import { vi } from 'vitest';
import { WebSocket } from 'ws';
import { sockets } from '#/platform/sockets';
import type { Sockets } from '#/platform/sockets/types';
import { replace } from '#/platform/testing/replace';
import { createSpace, onCleanup, signIn, startTestService } from '../../../../service/testing/testService';
import { HalcyraClient } from '../../http/HalcyraClient';
import { LayerRemoteStorage } from '../LayerRemoteStorage';
import { type MasterProtocol, MasterProtocols } from '../NetworkTransport';
import { RelayNetworkTransport } from '../RelayNetworkTransport';
import { Participant } from './Participant';

/**
 * Starts the real service with one public space, and connects relay transports to it. `Date` is faked, so the room's
 * clock moves only with the test's frames while the network takes its own time.
 */
export async function startLiveRoom(wrap = (open: Sockets['open']) => open) {
  const service = await startTestService();
  const owner = await signIn(service.url, 'owner');
  const room = `space_${await createSpace(owner, { privacy: 'PUBLIC' })}_composer`;

  const { open } = sockets;
  replace(sockets, { open: wrap((_url, listener) => open(service.relayUrl, listener)) });
  vi.stubGlobal('WebSocket', WebSocket);
  vi.useFakeTimers({ toFake: ['Date'] });
  const requests = vi.spyOn(globalThis, 'fetch');
  onCleanup(async () => {
    // The service aborts open requests when it closes, and the clients would repeat them during later tests.
    for (const { value } of requests.mock.results) await Promise.allSettled([value]);
    requests.mockRestore();
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });

  const storeOf = (token: string) => {
    const client = HalcyraClient.create(`${service.url}/api/`);
    client.registerHeaders({ Authorization: token });
    return new LayerRemoteStorage(client, 'Composer');
  };
  const device = (kvs: LayerRemoteStorage, protocol: MasterProtocol = MasterProtocols.Automatic) => {
    const transport = new RelayNetworkTransport(protocol)
      .setIP(new URL(service.url).hostname)
      .setTokenProvider((url) => kvs.getTokenFor(url));
    onCleanup(() => transport.destroy());
    return new Participant(transport, kvs);
  };
  const joinAsEditor = async (kvs = storeOf(owner.token), protocol?: MasterProtocol) => {
    const editor = await device(kvs, protocol).join(room);
    editor.synchronizer.allowCheckpoints();
    return editor;
  };
  const joinAsVisitor = (kvs = storeOf('ANONYMOUS')) => device(kvs).join(room);
  return { service, owner, room, storeOf, device, joinAsEditor, joinAsVisitor };
}
