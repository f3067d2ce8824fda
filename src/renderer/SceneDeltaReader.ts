import { DrawnScene } from './DrawnScene';
import type { Studio } from './Entity';
import { listOf, numberOf, recordOf, type State } from './states';

/** Reads what the app's game loop sends in every frame: the changed materials and the changes of one scene. */
export class SceneDeltaReader {
  private readonly scenes = new Map<string, DrawnScene>();
  /** Those that are on screen. */
  shown: readonly DrawnScene[] = [];

  constructor(
    private readonly studio: Studio,
    private readonly onCreate: (scene: DrawnScene) => void,
  ) {}

  create(room: string, localSystem: string): void {
    this.delete(room);
    const scene = new DrawnScene(this.studio, localSystem);
    this.scenes.set(room, scene);
    this.onCreate(scene);
    this.shown = [...this.shown, scene];
  }

  delete(room: string): void {
    const scene = this.scenes.get(room);
    if (!scene) return;
    this.setShown(room, false);
    this.scenes.delete(room);
    scene.dispose();
  }

  setShown(room: string, shown: boolean): void {
    const scene = this.scenes.get(room);
    if (!scene) return;
    scene.setShown(shown);
    this.shown = this.shown.filter((other) => other !== scene);
    if (shown) this.shown = [...this.shown, scene];
  }

  /** An empty text stands for no change. What comes for a room that is not there is no fault. */
  update(room: string, materials: string, scene: string): void {
    if (materials) this.readMaterials(recordOf(JSON.parse(materials)));
    const drawn = this.scenes.get(room);
    if (scene && drawn) readScene(recordOf(JSON.parse(scene)), drawn);
  }

  private readMaterials({ changedMaterials }: State): void {
    const types = new Set<string>();
    for (const entry of listOf(changedMaterials)) {
      const definition = recordOf(entry);
      if (typeof definition.type !== 'string') continue;
      this.studio.materials.define(definition);
      types.add(definition.type);
    }
    for (const scene of this.scenes.values()) for (const type of types) scene.refreshMaterials(type);
  }
}

/**
 * The sender never repeats itself, so one bad record must not cost the others. A component may be told of as
 * changed that was never new, or as deleted that was never there.
 */
function readScene({ jsonDelta, sceneTime }: State, scene: DrawnScene): void {
  const delta = recordOf(jsonDelta);
  for (const [className, ids] of Object.entries(recordOf(delta.deleted))) {
    for (const id of listOf(ids)) scene.remove(className, Number(id));
  }
  for (const part of [delta.new, delta.changed]) {
    for (const [className, states] of Object.entries(recordOf(part))) {
      for (const [id, state] of Object.entries(recordOf(states)))
        scene.put(className, Number(id), recordOf(state));
    }
  }
  scene.setTime(numberOf(sceneTime, 0));
}
