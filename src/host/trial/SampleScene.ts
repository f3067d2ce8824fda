/*
 * Produces the frames of a small animated scene as JSON, without drawing anything. The first step
 * describes the still entities and the stroke material, and every step sends the moving parts for
 * the given time. Components are tables keyed by entity number, so one number in several tables
 * means one entity with several components. A new stand takes effect at the next step.
 */
import { Quaternion, Vector3 } from 'three';
import { STROKE_MATERIAL, strokeInstances } from './strokes';

/**
 * Component name, then entity number, then the component's value.
 */
type States = Record<string, Record<number, unknown>>;

/** The entity that carries all others. */
const ROOT = 100;

/**
 * A transform turned around the vertical axis by `turn` radians, with one scale for all axes. A
 * turn of half pi gives a quaternion with y and w of about 0.707. A null parent leaves the entity
 * outside the root.
 */
const at = (x: number, y: number, z: number, turn = 0, scale = 1, parent: number | null = ROOT) => {
  const { x: i, y: j, z: k, w } = new Quaternion().setFromAxisAngle(new Vector3(0, 1, 0), turn);
  return {
    transform: {
      position: { x, y, z },
      quaternion: { x: i, y: j, z: k, w },
      scale: { x: scale, y: scale, z: scale },
    },
    parent,
  };
};

/**
 * Nine points from x = -1 to x = 1, since 8 * 0.25 - 1 = 1, with heights within 0.14 of zero.
 */
const WAVE = Array.from({ length: 9 }, (_, i) => new Vector3(i * 0.25 - 1, Math.sin(i * 1.4) * 0.14, 0));

/** A scene with one of everything that the 3D view draws, as the texts of its frames. */
export class SampleScene {
  private isNew = true;
  private stand = at(0, 0, 0, 0, 1, null);

  constructor(private readonly models: { lamp: string; spinner: string; tube: string }) {}

  /** Puts the scene on a spot of the floor, turned by an angle. */
  standAt(x: number, y: number, z: number, turn: number): void {
    // The scale of 0.4 applies to all that hangs from the root: the text at 1.85 ends up 0.74
    // above the floor.
    this.stand = at(x, y, z, turn, 0.4, null);
  }

  /** `time` in seconds. */
  step(time: number): { materials: string; scene: string } {
    const materials = this.isNew ? JSON.stringify({ changedMaterials: [STROKE_MATERIAL] }) : '';
    const delta = {
      new: this.isNew ? this.still() : {},
      changed: this.moving(time),
      deleted: {},
    };
    // Cleared after both uses above; any earlier, the still entities would be left out.
    this.isNew = false;
    return { materials, scene: JSON.stringify({ jsonDelta: delta, sceneTime: time }) };
  }

  /**
   * Angles come from the time itself, so a dropped frame causes no drift. Entities 2 and 3 hang
   * from 1 and turn against each other: after one second, 1 has turned by 0.6 and 2 by 2 more, 2.6
   * in all. The stroke's progress grows to 1 over three seconds and stays there.
   */
  private moving(time: number): States {
    return {
      TransformComponent: {
        [ROOT]: this.stand,
        1: at(0, 0.9, 0.1, time * 0.6),
        2: at(0.55, 0, 0, time * 2, 1, 1),
        3: at(-0.55, 0, 0, -time * 2, 1, 1),
      },
      InstancedGeometryComponent: { 20: strokeInstances(WAVE, Math.min(1, time / 3)) },
    };
  }

  private still(): States {
    // Entities 1, 2 and 3 are missing because `moving` supplies their transforms, also in the
    // first step. Entity 14 has no parent, so placing and scaling the stand doesn't affect it.
    const transforms: Record<number, unknown> = {
      10: at(-0.9, 0, -0.4),
      11: at(0.9, 0, 0),
      12: at(0, 1.85, -0.5, 0, 0.28),
      13: at(-0.9, 1.28, -0.4),
      14: at(0, 0, 0, 0, 1, null),
      20: at(0, 1.45, -0.4),
    };
    const spheres: Record<number, unknown> = {};
    const surfaces: Record<number, unknown> = {
      1: { type: 'PHYSICAL', baseColor: 0xffffff, roughness: 0.6, metalness: 0 },
      2: { type: 'PHYSICAL', baseColor: 0xff8a5b, roughness: 0.45, metalness: 0 },
      3: { type: 'PHYSICAL', baseColor: 0x2bb3a3, roughness: 0.45, metalness: 0 },
      12: { type: 'PHYSICAL', baseColor: 0x0088ff, roughness: 0.35, metalness: 0.1 },
      20: { type: STROKE_MATERIAL.type, primaryColor: { x: 1, y: 0.25, z: 0.1 } },
    };
    // Five spheres from x = -0.64 to 0.64, resting on the floor as their height equals their
    // radius. Steps of 0.32 leave 0.06 between them. From first to last, roughness goes from 0 to
    // 1 and metalness from 1 to 0.
    for (let i = 0; i < 5; i++) {
      transforms[30 + i] = at(i * 0.32 - 0.64, 0.13, 0.7);
      spheres[30 + i] = { radius: 0.13, widthSegments: 40, heightSegments: 24 };
      surfaces[30 + i] = { type: 'PHYSICAL', baseColor: 0xe8c36a, roughness: i / 4, metalness: 1 - i / 4 };
    }
    const side = { width: 0.22, height: 0.22, depth: 0.22 };
    return {
      TransformComponent: transforms,
      BoxGeometryComponent: { 1: { width: 0.12, height: 0.5, depth: 0.12 }, 2: side, 3: side },
      SphereGeometryComponent: spheres,
      TextGeometryComponent: { 12: { text: 'Plenoro', font: 'Helvetica', extrusionDepth: 1 } },
      GLTFModelComponent: {
        10: { uri: this.models.lamp },
        11: { uri: this.models.spinner },
        20: { uri: this.models.tube },
      },
      AnimationMixerComponent: { 11: { actions: { Jump: true } } },
      PointLightComponent: { 13: { color: 0xffb86b, intensity: 1.2, distance: 3 } },
      MaterialComponent: surfaces,
      ParticleSystemComponent: {
        14: {
          isPlaying: true,
          main: { maxParticles: 3000, startSize: 0.012 },
          renderer: { renderMode: 'Billboard' },
          emission: { type: 'ARFeaturePoints', colorizePoints: true },
          scaleOverLifetime: { lifetime: 6 },
        },
      },
    };
  }
}
