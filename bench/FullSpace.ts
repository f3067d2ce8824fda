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
export const SEGMENTS = 300;

/** In milliseconds. Changes are synced to peers every ninth frame, so a round is nine frames. */
export const FRAME_MS = 1000 / 60;
export const ROUND = 9;

const random = () => Math.random() * 10;
const UP = new Vector3(0, 1, 0);

/** A space at full capacity, with every user moving. */
export class FullSpace {
  private readonly notes: Entity[] = [];
  private readonly avatars: Entity[] = [];
  private readonly strokes: InstancedGeometryComponent[] = [];
  private readonly position = new Vector3();
  private readonly rotation = new Quaternion();
  private frames = 0;
  isPainting = false;

  /** `users` is the number of simulated users; pass 0 when real editors join. */
  constructor(
    readonly scene: Scene,
    users = USERS,
  ) {
    for (let i = 0; i < MODELS; i++) {
      this.addEntity().attachSynced(new GLTFModelComponent({ uri: `https://models/${i % 20}.glb` }));
    }
    for (let i = 0; i < NOTES; i++) {
      this.notes.push(this.addEntity().attach(SphereGeometryComponent.create(0.1)));
    }
    for (let i = 0; i < users; i++) {
      const avatar = this.addEntity().attach(new GLTFModelComponent({ uri: 'https://models/avatar.glb' }));
      avatar._owner = i;
      this.avatars.push(avatar);
    }
    const points = Array.from({ length: 12 }, () => new Vector3(random(), random(), random()));
    for (let i = 0; i < STROKES; i++) {
      const stroke = new InstancedGeometryComponent();
      for (const segment of strokeSegments(points, SEGMENTS)) stroke.addInstance(segment);
      this.addEntity().attachSynced(stroke);
      this.strokes.push(stroke);
    }
  }

  /** The layer's per-frame work: avatars move, and notes turn to face the camera. */
  move(): void {
    this.frames++;
    for (const avatar of this.avatars) {
      const transform = avatar.transform();
      transform.getPosition(this.position).x += 0.01;
      transform.setPosition(this.position);
    }
    this.rotation.setFromAxisAngle(UP, this.frames / 100);
    for (const note of this.notes) note.transform().setOrientation(this.rotation);
    if (this.isPainting) this.strokes[0]?.getMutableInstance(this.frames % SEGMENTS);
  }

  private addEntity(): Entity {
    return this.scene
      .createEntity({ persistence: PersistenceType.Scene })
      .attachSynced(TransformComponent.createFromPosition(random(), random(), random()))
      .attachSynced(new MaterialComponent())
      .attachSynced(new VisibleComponent());
  }
}

export const FULL_SPACE_LABEL = `${MODELS} models, ${NOTES} notes, ${STROKES} strokes, ${USERS} users`;
