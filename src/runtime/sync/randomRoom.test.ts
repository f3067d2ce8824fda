import { setImmediate } from 'node:timers/promises';
import { MathUtils, Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import type { Sockets } from '#/platform/sockets/types';
import { MaterialComponent } from '../render/MaterialComponent';
import { OutlineComponent } from '../render/renderComponents';
import type { Entity } from '../scene/Entity';
import { Transform } from '../scene/Transform';
import { TransformComponent } from '../scene/TransformComponent';
import { PersistenceType } from '../scene/types';
import { type Participant, readStoredScene, snapshotOf } from './testing/Participant';
import { startLiveRoom } from './testing/startLiveRoom';

/** `ROOM_SEEDS=20` runs the full set; `ROOM_FIRST_SEED` starts elsewhere. */
const SEEDS = Number(process.env.ROOM_SEEDS ?? 3);
const EDITS = Number(process.env.ROOM_EDITS ?? 10_000);
const FIRST_SEED = Number(process.env.ROOM_FIRST_SEED ?? 1);

const FRAME_MS = 16;
const MAX_LATENCY_FRAMES = 12;
/** Most edits go to the few newest entities, so that they collide. */
const CONTESTED = 4;

const random = () => MathUtils.seededRandom();
const below = (count: number) => Math.floor(random() * count);

/** Delays socket traffic and store requests by a random number of frames. */
class SlowNetwork {
  private frame = 0;
  private waiting: Array<{ due: number; run: () => void }> = [];

  tick(): void {
    this.frame++;
    const due = this.waiting.filter((each) => each.due <= this.frame);
    this.waiting = this.waiting.filter((each) => each.due > this.frame);
    for (const { run } of due) run();
  }

  pause(): Promise<void> {
    return new Promise((run) => this.waiting.push({ due: this.frame + below(3 * MAX_LATENCY_FRAMES), run }));
  }

  readonly wrap =
    (open: Sockets['open']): Sockets['open'] =>
    async (url, { onText, onClose }) => {
      const [up, down] = [this.channel(), this.channel()];
      let isClosed = false;
      const socket = await open(url, { onText: (text) => down(() => isClosed || onText(text)), onClose });
      return {
        send: (text) => up(() => socket.send(text)),
        close() {
          isClosed = true;
          up(() => socket.close());
        },
      };
    };

  /** One direction of a connection, which keeps its order. */
  private channel() {
    const latency = 1 + below(MAX_LATENCY_FRAMES);
    let due = 0;
    return (run: () => void) => {
      due = Math.max(due, this.frame + below(latency));
      this.waiting.push({ due, run });
    };
  }
}

/** Makes the edits of all editors, and remembers which entities ought to exist. */
class Edits {
  count = 0;
  readonly alive = new Set<string>();

  make(editor: Participant): void {
    this.count++;
    const placed = [...editor.scene._entities.values()].filter((entity) => entity.name().startsWith('thing'));
    const entity = placed.at(-1 - below(random() < 0.8 ? CONTESTED : placed.length));
    const dice = random();
    if (!entity || dice < 0.08) this.add(editor);
    else if (dice < 0.14) this.remove(editor, entity);
    else if (dice < 0.6) this.move(editor, entity);
    else if (dice < 0.95) this.changeMaterial(editor.take(entity.id()));
    else if (!entity.has(OutlineComponent)) outline(entity);
  }

  private add(editor: Participant): void {
    const name = `thing ${this.count}`;
    this.alive.add(name);
    editor.place(name).attachSynced(randomMaterial());
  }

  private remove(editor: Participant, entity: Entity): void {
    this.alive.delete(entity.name());
    if (entity.transform().isSynchronized() && random() < 0.3) editor.take(entity.id()).remove();
    else editor.simulator.emit<string>('REQUEST_DELETE', { entityID: entity.id() });
  }

  /** As in the editor: what was loaded from a checkpoint is not synchronized, and is moved by an action. */
  private move(editor: Participant, entity: Entity): void {
    const [id, transform] = [entity.id(), Transform.fromPosition(new Vector3(random(), this.count, 0))];
    if (entity.transform().isSynchronized()) editor.take(id).transform().setTransform(transform);
    else editor.simulator.emit<string>('SET_ENTITY_TRANSFORM', { id, transform });
  }

  private changeMaterial(entity: Entity): void {
    const material = entity.tryGet(MaterialComponent);
    const dice = material?.isSynchronized() ? random() : 1;
    if (dice < 0.4) material?.setState({ baseColor: this.count });
    else material?.detach();
    if (dice > 0.6) entity.attachSynced(randomMaterial());
  }
}

function randomMaterial(): MaterialComponent {
  return random() < 0.5
    ? MaterialComponent.createFromColor(below(0xffffff))
    : new MaterialComponent({ type: 'PHYSICAL', roughness: random() });
}

function outline(entity: Entity): void {
  const component = new OutlineComponent();
  component.setPersisted(false);
  entity.attach(component);
}

interface Seat {
  isEditor: boolean;
  participant: Participant | null;
  avatar?: Entity;
  /** Joining or leaving. */
  isBusy: boolean;
}

test.each(Array.from({ length: SEEDS }, (_, i) => FIRST_SEED + i))(
  'three editors and a visitor who come and go end with one scene (seed %i)',
  async (seed) => {
    MathUtils.seededRandom(seed);
    const network = new SlowNetwork();
    const live = await startLiveRoom(network.wrap);
    const edits = new Edits();
    const seats: Seat[] = [true, true, true, false].map((isEditor) => ({
      isEditor,
      participant: null,
      isBusy: false,
    }));
    const failures: unknown[] = [];

    const join = async (seat: Seat) => {
      const kvs = live.storeOf(seat.isEditor ? live.owner.token : 'ANONYMOUS');
      const [get, set] = [kvs.get.bind(kvs), kvs.set.bind(kvs)];
      kvs.get = (key) => network.pause().then(() => get(key));
      kvs.set = (key, value) => network.pause().then(() => set(key, value));
      const participant = await (seat.isEditor ? live.joinAsEditor(kvs) : live.joinAsVisitor(kvs));
      seat.participant = participant;
      seat.avatar = participant.place('avatar', PersistenceType.Actor);
      if (!seat.isEditor)
        participant.scene._createLocalCoordinateSystem('phone').attachSynced(new TransformComponent());
    };
    const leave = async (seat: Seat) => {
      const leaving = seat.participant?.leave();
      seat.participant = null;
      expect(await leaving).not.toBe('failed');
    };
    const toggle = (seat: Seat) => {
      if (seat.isBusy) return;
      seat.isBusy = true;
      (seat.participant ? leave(seat) : join(seat))
        .catch((error: unknown) => failures.push(error))
        .finally(() => {
          seat.isBusy = false;
        });
    };
    const frame = async (isEditing: boolean) => {
      vi.setSystemTime(Date.now() + FRAME_MS);
      network.tick();
      for (const { participant, avatar, isEditor } of seats) {
        // Devices skip frames, and input arrives both before and after the fixed step.
        if (!participant || random() < 0.1) continue;
        const edit = () => isEditing && isEditor && random() < 0.2 && edits.make(participant);
        edit();
        participant.simulator.fixedUpdate();
        edit();
        if (isEditing) avatar?.transform().setPosition(new Vector3(random(), 0, 0));
        participant.frame();
      }
      await setImmediate();
      if (failures.length > 0) throw failures[0];
    };

    while (edits.count < EDITS) {
      const isExodus = random() < 0.001;
      for (const seat of seats) {
        if (seat.participant ? isExodus || random() < 0.003 : random() < 0.03) toggle(seat);
      }
      await frame(true);
    }
    while (seats.some(({ participant }) => !participant)) {
      for (const seat of seats) if (!seat.participant) toggle(seat);
      await frame(false);
    }

    // Nobody forces a save: the periodic one has to bring the checkpoint up to date.
    const participants = seats.map(({ participant }) => participant as Participant);
    const isPlaced = (entity: Entity) => entity.name().startsWith('thing');
    await vi.waitFor(
      async () => {
        for (let i = 0; i < 500; i++) await frame(false);
        const [first, ...others] = participants as [Participant, ...Participant[]];
        expect(first.names()).toEqual(
          [...edits.alive, 'Local Coordinate System', ...seats.map(() => 'avatar')].sort(),
        );
        for (const other of others) expect(other.snapshot()).toEqual(first.snapshot());
        const stored = await readStoredScene(live.storeOf(live.owner.token), live.room);
        const isPersistent = (entity: Entity) => entity.persistence() === PersistenceType.Scene;
        expect(snapshotOf(stored, isPersistent)).toEqual(snapshotOf(first.scene, isPlaced));
      },
      { timeout: 20_000, interval: 0 },
    );
  },
  300_000,
);
