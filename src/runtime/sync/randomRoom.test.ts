import { AsyncLocalStorage } from 'node:async_hooks';
import { setImmediate } from 'node:timers/promises';
import { MathUtils, Vector3 } from 'three';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { Socket, Sockets } from '#/platform/sockets/types';
import { MaterialComponent } from '../render/MaterialComponent';
import { OutlineComponent } from '../render/renderComponents';
import type { Entity } from '../scene/Entity';
import type { Scene } from '../scene/Scene';
import { Transform } from '../scene/Transform';
import type { TransformComponent } from '../scene/TransformComponent';
import { PersistenceType } from '../scene/types';
import { EditHistory } from './testing/EditHistory';
import { type Participant, readStoredScene, snapshotOf } from './testing/Participant';
import { simulateRoom } from './testing/simulatedRoom';
import { type ArSession, startArSession } from './testing/startArSession';

/** `ROOM_SEEDS=20` runs more than usual; `ROOM_FIRST_SEED` sets the first seed. */
const SEEDS = Number(process.env.ROOM_SEEDS ?? 8);
const EDITS = Number(process.env.ROOM_EDITS ?? 2000);
const FIRST_SEED = Number(process.env.ROOM_FIRST_SEED ?? 1);

const FRAME_MS = 16;
const MAX_LATENCY_FRAMES = 12;
const MAX_OUTAGE_FRAMES = 200;
/** Ten seconds, after which a device no longer waits for the response to its join. */
const JOIN_TIMEOUT_FRAMES = 625;
const DAY_MS = 24 * 3600 * 1000;
/** Most edits go to the few newest entities, so that they collide. */
const CONTESTED = 4;

const random = () => MathUtils.seededRandom();
const randomInt = (count: number) => Math.floor(random() * count);

/** The device whose code is running. */
const device = new AsyncLocalStorage<Slot>();

interface Connection extends Socket {
  /** Nothing gets through any more, which neither side notices for a while. */
  die(): void;
}

/** Delays socket traffic and store requests by a random number of frames. */
class SlowNetwork {
  private frame = 0;
  private waiting: Array<{ due: number; run: () => void }> = [];

  tick(): void {
    this.frame++;
    const due = this.waiting.filter((task) => task.due <= this.frame);
    this.waiting = this.waiting.filter((task) => task.due > this.frame);
    for (const { run } of due) run();
  }

  after(frames: number, run: () => void): void {
    this.waiting.push({ due: this.frame + frames, run });
  }

  pause(): Promise<void> {
    return new Promise((run) => this.after(randomInt(3 * MAX_LATENCY_FRAMES), run));
  }

  readonly wrap =
    (open: Sockets['open']): Sockets['open'] =>
    async (url, listener) => {
      const slot = device.getStore();
      const [up, down] = [this.channel(), this.channel(slot?.silence)];
      if (slot) slot.silence = 0;
      const onText = AsyncLocalStorage.bind(listener.onText);
      const onClose = AsyncLocalStorage.bind(listener.onClose);
      let isClosed = false;
      let isDead = false;
      const socket = await open(url, {
        onText: (text) => down(() => isClosed || isDead || onText(text)),
        onClose: () => isClosed || isDead || onClose(),
      });
      const connection: Connection = {
        send: (text) => up(() => isDead || socket.send(text)),
        close() {
          isClosed = true;
          up(() => socket.close());
        },
        die: () => {
          isDead = true;
          this.after(randomInt(MAX_OUTAGE_FRAMES), () => socket.close());
          this.after(randomInt(MAX_OUTAGE_FRAMES), () => isClosed || onClose());
        },
      };
      return connection;
    };

  /** One direction of a connection. Preserves message order. */
  private channel(silence = 0) {
    const latency = 1 + randomInt(MAX_LATENCY_FRAMES);
    let due = this.frame + silence;
    return (run: () => void) => {
      due = Math.max(due, this.frame + randomInt(latency));
      this.waiting.push({ due, run });
    };
  }
}

/** Generates random edits for all editors, and tracks which entities should exist. */
class Edits {
  count = 0;
  readonly added = new Set<string>();
  readonly deleted = new Set<string>();
  /** The entities in scenes that were saved. */
  readonly saved = new Set<string>();
  readonly history = new EditHistory();

  make(editor: Participant, arSession: ArSession): void {
    this.count++;
    const placed = [...editor.scene._entities.values()].filter((entity) => entity.name().startsWith('thing'));
    const entity = placed.at(-1 - randomInt(random() < 0.8 ? CONTESTED : placed.length));
    const roll = random();
    if (!entity || roll < 0.08) this.add(editor, arSession);
    else if (roll < 0.14) this.remove(editor, entity);
    else if (roll < 0.55) this.move(editor, entity);
    else if (roll < 0.6) this.attachTo(editor, entity, placed[randomInt(placed.length)]);
    else if (roll < 0.93) this.changeMaterial(editor.take(entity.id()));
    else if (roll < 0.95) this.track(arSession);
    else if (!entity.has(OutlineComponent)) outline(entity);
  }

  /** Objects that were placed in AR move with the coordinate system. */
  track(arSession: ArSession): void {
    arSession.track(this.nextPosition());
    const system = arSession.system();
    if (system) this.history.recordPose(system);
  }

  private add(editor: Participant, arSession: ArSession): void {
    const name = `thing ${this.count}`;
    this.added.add(name);
    const entity = editor.place(name).attachSynced(randomMaterial());
    this.history.recordMaterial(entity);
    if (random() < 0.5) entity.transform().setParentID(arSession.system()?.id() ?? null);
    this.setPosition(entity);
  }

  private remove(editor: Participant, entity: Entity): void {
    const visited = new Set<TransformComponent>();
    const recordDeletion = (transform: TransformComponent) => {
      if (visited.has(transform)) return;
      visited.add(transform);
      this.deleted.add(transform.entity().name());
      transform.forEachChild(recordDeletion);
    };
    recordDeletion(entity.transform());
    if (random() < 0.3) editor.take(entity.id()).remove();
    else editor.simulator.emit<string>('REQUEST_DELETE', { entityID: entity.id() });
  }

  private move(editor: Participant, entity: Entity): void {
    this.setPosition(editor.take(entity.id()));
  }

  private setPosition(entity: Entity): void {
    entity.transform().setPosition(this.nextPosition());
    this.history.recordPose(entity);
  }

  private nextPosition(): Vector3 {
    return new Vector3(random(), this.count + 1, 1);
  }

  private attachTo(editor: Participant, entity: Entity, parent?: Entity): void {
    const isFree = parent && parent !== entity && !isAncestor(entity, parent);
    const transform = editor.take(entity.id()).transform();
    transform.setParent(isFree ? parent.transform() : null);
    this.setPosition(transform.entity());
  }

  private changeMaterial(entity: Entity): void {
    const material = entity.tryGet(MaterialComponent);
    const roll = material ? random() : 1;
    if (roll < 0.4) material?.setState({ baseColor: this.count });
    else material?.detach();
    if (roll > 0.6) entity.attachSynced(randomMaterial());
    this.history.recordMaterial(entity);
  }
}

function randomMaterial(): MaterialComponent {
  return random() < 0.5
    ? MaterialComponent.createFromColor(randomInt(0xffffff))
    : new MaterialComponent({ type: 'PHYSICAL', roughness: random() });
}

function isAncestor(ancestor: Entity, entity: Entity): boolean {
  const visited = new Set<TransformComponent>();
  // Two editors can make two entities each other's parent.
  for (let next = entity.transform().getParent(); next && !visited.has(next); next = next.getParent()) {
    if (next.entity() === ancestor) return true;
    visited.add(next);
  }
  return false;
}

function outline(entity: Entity): void {
  const component = new OutlineComponent();
  component.setPersisted(false);
  entity.attach(component);
}

interface Slot {
  isEditor: boolean;
  participant: Participant | null;
  arSession?: ArSession;
  avatar?: Entity;
  /** Joining or leaving. */
  isBusy: boolean;
  /** The number of frames for which the device stands still. */
  stalled: number;
  /** The number of frames for which requests to the store fail. */
  offline: number;
  /** The number of frames for which its next connection delivers nothing. */
  silence: number;
  /** By how much the device's clock is wrong. */
  clockMs: number;
}

const placedNames = ({ scene }: Participant) =>
  [...scene._entities.values()].map((entity) => entity.name()).filter((name) => name.startsWith('thing'));

/** A visitor may have detached an object from a coordinate system that the editors keep. */
function appearanceOf(scene: Scene, include: (entity: Entity) => boolean) {
  const appearance = snapshotOf(scene, include) as Record<string, { components: Record<string, unknown> }>;
  for (const [id, { components }] of Object.entries(appearance)) {
    const { position } = scene.getEntityByID(Number(id)).transform().getWorldTransform(new Transform());
    components.TransformComponent = position.toArray().map((value) => value.toFixed(6));
  }
  return appearance;
}

const loseConnection = ({ participant }: Slot) => {
  const socket = participant && (Reflect.get(participant.transport, 'socket') as Connection | null);
  socket?.die();
};

/** What happens to the devices, beside that they join and leave. */
const FATES: Record<string, (slot: Slot, all: readonly Slot[], network: SlowNetwork) => void> = {
  'leave and return': () => {},
  stall(slot) {
    slot.stalled = randomInt(1000);
  },
  'lose their connection': loseConnection,
  'go offline'(slot) {
    slot.offline = randomInt(1000);
    loseConnection(slot);
  },
  'all lose their connection at once': (_, all) => all.forEach(loseConnection),
  sleep(slot) {
    slot.stalled = randomInt(1000);
    loseConnection(slot);
  },
  'sleep while their clocks change by months'(slot, all) {
    slot.clockMs = random() < 0.2 ? 0 : Math.max(...all.map(({ clockMs }) => clockMs)) + 100 * DAY_MS;
    slot.stalled = randomInt(1000);
    loseConnection(slot);
  },
  'get late responses from the relay'(slot, _, network) {
    if (slot.isBusy) return;
    slot.silence = JOIN_TIMEOUT_FRAMES + randomInt(30);
    loseConnection(slot);
    // Otherwise it would leave before.
    slot.isBusy = true;
    network.after(JOIN_TIMEOUT_FRAMES + MAX_OUTAGE_FRAMES, () => {
      slot.isBusy = false;
    });
  },
  reload(slot) {
    if (slot.isBusy) return;
    slot.participant?.transport.destroy();
    slot.participant = null;
  },
  'do all of this'(slot, all, network) {
    const fates = Object.values(FATES).slice(0, -1);
    fates[randomInt(fates.length)]?.(slot, all, network);
  },
};
/** A device that cannot read a member's copy does not show members that stand still. */
const LOSES_PRESENCE = ['go offline', 'do all of this'];
const LOSES_UNSAVED = ['reload', 'do all of this'];
/** Of two edits, the one by the faster clock may win. */
const MIXES_CLOCKS = ['sleep while their clocks change by months'];

const seeds = Array.from({ length: SEEDS }, (_, i) => FIRST_SEED + i);

test.each(Object.keys(FATES).flatMap((fate) => seeds.map((seed) => [fate, seed] as const)))(
  'three editors and a visitor who %s end with one scene (seed %i)',
  async (fate, seed) => {
    MathUtils.seededRandom(seed);
    // Spies would keep millions of recorded calls, and with them the room.
    const mathRandom = Math.random;
    Math.random = random;
    onTestFinished(() => {
      Math.random = mathRandom;
    });
    const network = new SlowNetwork();
    const live = simulateRoom(network.wrap);
    const { now } = Date;
    const { setTimeout } = globalThis;
    vi.stubGlobal('setTimeout', (run: () => void, ms: number) => setTimeout(AsyncLocalStorage.bind(run), ms));
    onTestFinished(() => void vi.unstubAllGlobals());
    Date.now = () => now() + (device.getStore()?.clockMs ?? 0);
    const edits = new Edits();
    const slots: Slot[] = [true, true, true, false].map((isEditor) => ({
      isEditor,
      participant: null,
      isBusy: false,
      stalled: 0,
      offline: 0,
      silence: 0,
      clockMs: 0,
    }));
    const failures: unknown[] = [];

    const join = async (slot: Slot) => {
      const kvs = live.storeOf(slot.isEditor ? 'editor' : '');
      for (const name of ['get', 'set', 'read', 'replace'] as const) {
        const request = kvs[name] as (...args: unknown[]) => Promise<unknown>;
        Object.assign(kvs, {
          async [name](...args: unknown[]) {
            await network.pause();
            const isLost = slot.offline > 0;
            // The request or its response.
            if (isLost && random() < 0.5) throw new Error('offline');
            const response = await request(...args).then(
              (value) => () => value,
              (error) => () => {
                throw error;
              },
            );
            await network.pause();
            if (isLost) throw new Error('offline');
            return response();
          },
        });
      }
      let participant = await live.join(kvs);
      while (!participant) {
        await network.pause();
        participant = await live.join(kvs);
      }
      if (slot.isEditor) participant.synchronizer.allowCheckpoints();
      slot.participant = participant;
      slot.avatar = participant.place('avatar', PersistenceType.Actor);
      slot.arSession = startArSession(participant, `device ${random()}`);
      edits.track(slot.arSession);
    };
    const leave = async (slot: Slot) => {
      const { participant } = slot;
      if (!participant) return;
      const names = placedNames(participant);
      slot.participant = null;
      let result = await participant.simulator.postUpdate(true);
      while (result === 'failed') {
        await network.pause();
        result = await participant.simulator.postUpdate(true);
      }
      await participant.leave();
      if (result === 'saved') for (const name of names) edits.saved.add(name);
    };
    const toggle = (slot: Slot) => {
      if (slot.isBusy) return;
      slot.isBusy = true;
      device
        .run(slot, slot.participant ? leave : join, slot)
        .catch((error: unknown) => failures.push(error))
        .finally(() => {
          slot.isBusy = false;
        });
    };
    const frame = async (isEditing: boolean) => {
      vi.advanceTimersByTime(FRAME_MS);
      network.tick();
      for (const slot of slots) {
        const { participant, arSession, avatar, isEditor } = slot;
        slot.offline--;
        // It shows a frame before its user can do anything.
        const isWaking = slot.stalled === 0;
        // Devices skip frames, and input arrives both before and after the fixed step.
        if (!participant || !arSession || slot.stalled-- > 0 || (!isWaking && random() < 0.1)) continue;
        const edit = () => {
          if (isEditing && isEditor && !isWaking && random() < 0.2) edits.make(participant, arSession);
        };
        device.run(slot, () => {
          edit();
          if (isEditing && random() < 0.003) FATES[fate]?.(slot, slots, network);
          if (slot.stalled > 0 || slot.participant !== participant) return;
          participant.simulator.fixedUpdate();
          edit();
          if (isEditing) avatar?.transform().setPosition(new Vector3(random(), 0, 0));
          participant.frame();
        });
      }
      await setImmediate();
      if (failures.length > 0) throw failures[0];
    };

    while (edits.count < EDITS) {
      const allLeave = random() < 0.001;
      for (const slot of slots) {
        if (slot.participant ? allLeave || random() < 0.003 : random() < 0.03) toggle(slot);
      }
      await frame(true);
    }
    while (slots.some(({ participant }) => !participant)) {
      for (const slot of slots) if (!slot.participant) toggle(slot);
      await frame(false);
    }

    // No save is forced: the periodic one has to update the checkpoint.
    const participants = slots.map(({ participant }) => participant as Participant);
    const isPlaced = (entity: Entity) => entity.name().startsWith('thing');
    const isPresence = (entity: Entity) =>
      entity.name() === 'avatar' || slots.some(({ arSession }) => arSession?.system()?.id() === entity.id());
    const losesEdits = LOSES_UNSAVED.includes(fate);
    const mustExist = losesEdits ? edits.saved : edits.added;
    const check = async () => {
      const [first, ...others] = participants as [Participant, ...Participant[]];
      for (const [i, other] of others.entries()) {
        const describe = slots[i + 1]?.isEditor ? snapshotOf : appearanceOf;
        expect(describe(other.scene, isPlaced)).toEqual(describe(first.scene, isPlaced));
      }
      const stored = await readStoredScene(live.storeOf('editor'), live.room);
      expect(snapshotOf(stored, isPlaced)).toEqual(snapshotOf(first.scene, isPlaced));
      if (!LOSES_PRESENCE.includes(fate)) {
        for (const { scene } of participants) {
          const presence = snapshotOf(scene, isPresence);
          expect(Object.keys(presence)).toHaveLength(2 * slots.length);
          expect(presence).toEqual(snapshotOf(first.scene, isPresence));
        }
      }

      const names = new Set(placedNames(first));
      expect([...mustExist].filter((name) => !names.has(name) && !edits.deleted.has(name))).toEqual([]);
      if (!losesEdits) expect([...edits.deleted].filter((name) => names.has(name))).toEqual([]);
      const mayBeOld = losesEdits || MIXES_CLOCKS.includes(fate);
      expect(edits.history.findFaults(first.scene, mayBeOld)).toEqual([]);
    };
    for (let i = 0; ; i++) {
      for (let j = 0; j < 500; j++) await frame(false);
      try {
        await check();
        break;
      } catch (error) {
        if (i > 20) throw error;
      }
    }
  },
  300_000,
);
