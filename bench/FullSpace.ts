import { strokeSegments } from '../src/dev/layer/strokeSegments';
import {
  type Entity,
  GLTFModelComponent,
  InstancedGeometryComponent,
  MaterialComponent,
  PersistenceType,
  Quaternion,
  type Scene,
  SphereGeometryComponent,
  TransformComponent,
  Vector3,
  VisibleComponent,
} from '../src/runtime';

const MODELS = 300;
const NOTES = 50;
export const USERS = 8;
const STROKES = 3;
export const PIECES = 300;

/** In milliseconds. Changes are synced to peers every ninth frame, so a round is nine frames. */
export const FRAME = 1000 / 60;
export const ROUND = 9;

const random = () => Math.random() * 10;
const UP = new Vector3(0, 1, 0);

/** A space at full capacity, with every user moving. */
export class FullSpace {
  private readonly notes: Entity[] = [];
  private readonly people: Entity[] = [];
  private readonly strokes: InstancedGeometryComponent[] = [];
  private readonly position = new Vector3();
  private readonly turn = new Quaternion();
  private frames = 0;
  isPainting = false;

  /** `users` is the number of simulated users; pass 0 when real editors join. */
  constructor(
    readonly scene: Scene,
    users = USERS,
  ) {
    for (let i = 0; i < MODELS; i++) {
      this.place().attachSynced(new GLTFModelComponent({ uri: `https://models/${i % 20}.glb` }));
    }
    for (let i = 0; i < NOTES; i++) {
      this.notes.push(this.place().attach(SphereGeometryComponent.create(0.1)));
    }
    for (let i = 0; i < users; i++) {
      const person = this.place().attach(new GLTFModelComponent({ uri: 'https://models/person.glb' }));
      person._owner = i;
      this.people.push(person);
    }
    const points = Array.from({ length: 12 }, () => new Vector3(random(), random(), random()));
    for (let i = 0; i < STROKES; i++) {
      const stroke = new InstancedGeometryComponent();
      for (const piece of strokeSegments(points, PIECES)) stroke.addInstance(piece);
      this.place().attachSynced(stroke);
      this.strokes.push(stroke);
    }
  }

  /** The layer's per-frame work: avatars move, and notes turn to face the camera. */
  move(): void {
    this.frames++;
    for (const person of this.people) {
      const transform = person.transform();
      transform.getPosition(this.position).x += 0.01;
      transform.setPosition(this.position);
    }
    this.turn.setFromAxisAngle(UP, this.frames / 100);
    for (const note of this.notes) note.transform().setOrientation(this.turn);
    if (this.isPainting) this.strokes[0]?.getMutableInstance(this.frames % PIECES);
  }

  private place(): Entity {
    return this.scene
      .createEntity({ persistence: PersistenceType.Scene })
      .attachSynced(TransformComponent.createFromPosition(random(), random(), random()))
      .attachSynced(new MaterialComponent())
      .attachSynced(new VisibleComponent());
  }
}

export const FULL = `${MODELS} models, ${NOTES} notes, ${STROKES} strokes, ${USERS} users`;
