import { Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import { createSpace } from '../../../service/testing/testService';
import type { Entity } from '../scene/Entity';
import { Transform } from '../scene/Transform';
import { TransformComponent } from '../scene/TransformComponent';
import { PersistenceType } from '../scene/types';
import { type MasterProtocol, MasterProtocols } from './NetworkTransport';
import { type Participant, readStoredScene, snapshotOf } from './testing/Participant';
import { startLiveRoom } from './testing/startLiveRoom';

const FRAME_MS = 50;

test('three participants share a hierarchy over the relay, also after one of them drops out', async () => {
  const { room, owner, storeOf, joinAsEditor } = await startLiveRoom();
  const kvs = storeOf(owner.token);
  let present: Participant[] = [];

  const join = async (masterProtocol: MasterProtocol): Promise<Participant> => {
    const participant = await joinAsEditor(kvs, masterProtocol);
    present.push(participant);
    return participant;
  };
  const place = ({ scene }: Participant, name: string) =>
    scene
      .createEntity({ name, persistence: PersistenceType.Scene })
      .attachSynced(TransformComponent.createFromPosition(1, 2, 3));
  /** Runs frames until all scenes are equal. */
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
  // Each participant adds entities and moves one, then parents its cup to another's furniture and removes its vase.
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
  expect(snapshotOf(await readStoredScene(kvs, room))).toEqual(late.snapshot());
});

test('a draft admits only its creator, and saves continue while the connection is lost', async () => {
  const { owner, storeOf, device } = await startLiveRoom();
  const draft = `space_${await createSpace(owner, { privacy: 'PRIVATE' })}_composer`;
  await expect(device(storeOf('ANONYMOUS')).join(draft)).rejects.toThrow('refused');

  const editor = await device(storeOf(owner.token)).join(draft);
  editor.place('kept');
  expect(await editor.synchronizer.maybeCheckpoint(true)).toBe('skipped');
  editor.synchronizer.allowCheckpoints();
  const states: string[] = [];
  editor.synchronizer.onStatusChange((status) => states.push(status));
  // The relay closes a connection that sends a malformed frame.
  Reflect.get(editor.transport, 'socket').send('{');
  await vi.waitFor(() => expect(states).toEqual(['live', 'reconnecting']));
  expect(await editor.leave()).toBe('saved');
  expect((await readStoredScene(storeOf(owner.token), draft))._entities.size).toBe(1);
});
