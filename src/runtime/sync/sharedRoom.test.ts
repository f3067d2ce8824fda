import { Vector3 } from 'three';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { sockets } from '#/platform/sockets';
import { replace } from '#/platform/testing/replace';
import { Relay } from '../../../service/relay/Relay';
import type { Entity } from '../scene/Entity';
import { Scene } from '../scene/Scene';
import { Transform } from '../scene/Transform';
import { TransformComponent } from '../scene/TransformComponent';
import { PersistenceType } from '../scene/types';
import { MasterProtocols } from './NetworkTransport';
import { RelayNetworkTransport } from './RelayNetworkTransport';
import { SceneStore } from './SceneStore';
import { MemoryStore } from './testing/MemoryStore';
import { Participant, snapshotOf } from './testing/Participant';

const FRAME_MS = 50;

const relay = new Relay();
const ports = new Map<string, string>();
const atFreePort = (url: string) => url.replace(/:\d+/, (port) => ports.get(port) ?? port);

beforeAll(async () => {
  const { relayUrl, relayHttpUrl } = await relay.open({ port: 0, httpPort: 0, host: '127.0.0.1' });
  ports.set(':8088', `:${new URL(relayUrl).port}`).set(':8089', `:${new URL(relayHttpUrl).port}`);
  vi.stubGlobal('WebSocket', WebSocket);
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => fetch(atFreePort(url), init));
  vi.spyOn(console, 'log').mockReturnValue();
  // The network takes its own time; the clock of the room moves with the frames.
  vi.useFakeTimers({ toFake: ['Date'] });
});
afterAll(async () => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  await relay.close();
});

test('three participants share a room, also after one of them was lost', async () => {
  const { open } = sockets;
  replace(sockets, { open: (url, listener) => open(atFreePort(url), listener) });
  const kvs = new MemoryStore();
  let present: Participant[] = [];

  const join = async (masterProtocol: 0 | 1): Promise<Participant> => {
    const transport = new RelayNetworkTransport(masterProtocol).setIP('127.0.0.1');
    const participant = await new Participant(transport, kvs, masterProtocol ? 30_000 : -1).join('space 1/a');
    present.push(participant);
    return participant;
  };
  const place = ({ scene }: Participant, name: string) =>
    scene
      .createEntity({ name, persistence: PersistenceType.Scene })
      .attachSynced(TransformComponent.createFromPosition(1, 2, 3));
  /** Runs frames until everyone has heard of everything. */
  const settle = (entityCount: number) =>
    vi.waitFor(
      () => {
        vi.setSystemTime(Date.now() + FRAME_MS);
        for (const participant of present) participant.frame();
        const [first, ...others] = present.map((participant) => participant.snapshot());
        expect(Object.keys(first ?? {})).toHaveLength(entityCount);
        for (const other of others) expect(other).toEqual(first);
      },
      { timeout: 10_000, interval: 5 },
    );

  const master = await join(MasterProtocols.Master);
  const guest = await join(MasterProtocols.NotMaster);
  const [table, chair] = [place(master, 'table'), place(guest, 'chair')];
  await settle(2);

  const late = await join(MasterProtocols.NotMaster);
  expect(late.snapshot()).toEqual(master.snapshot());
  // Each of them brings more and moves something; then puts a cup on what another has brought, and takes a vase away.
  const furniture = [table, chair, place(late, 'lamp')];
  const cups = present.map((participant) => place(participant, 'cup'));
  const vases = present.map((participant) => place(participant, 'vase'));
  for (const piece of furniture) piece.transform().setPosition(new Vector3(5, 0, 0));
  await settle(9);
  cups.forEach((cup, i) => {
    const piece = furniture[(i + 1) % furniture.length] as Entity;
    cup.transform().setParent(cup.scene().getEntityByID(piece.id()).transform());
  });
  for (const vase of vases) vase.remove();
  await settle(6);
  for (const cup of cups) {
    const seen = master.scene.getEntityByID(cup.id()).transform().getWorldTransform(new Transform());
    expect(seen.position.x).toBe(6);
  }

  guest.transport.destroy();
  present = [master, late];
  table.transform().setPosition(new Vector3(6, 0, 0));
  place(late, 'book');
  await settle(7);

  await join(MasterProtocols.NotMaster);
  await settle(7);
  expect(await master.synchronizer.maybeCheckpoint(true)).toBe('saved');
  const stored = new Scene();
  await new SceneStore(kvs).getScene('space 1/a', stored);
  expect(snapshotOf(stored)).toEqual(late.snapshot());
  expect([...kvs.texts.keys()]).toEqual(['space 1/a']);
}, 30_000);
