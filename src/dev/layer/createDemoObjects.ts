/*
 * Builds the demo scene with one local helper that creates an entity, parents it and attaches its
 * components. The floor is at y = 0 of the root, so moving and turning the root later places the
 * whole group. The particle system has no parent and stays out of that movement. The caller gets
 * back just the parts that it places, animates or lets the user drag.
 */
import { SphereProxyGeometryComponent } from '#/host/casting/SphereProxyGeometryComponent';
import {
  AnimationMixerComponent,
  BoxGeometryComponent,
  type Component,
  type Entity,
  GLTFModelComponent,
  InstancedGeometryComponent,
  MaterialComponent,
  ParticleSystemComponent,
  PersistenceType,
  PointLightComponent,
  type Scene,
  SphereGeometryComponent,
  TextGeometryComponent,
  TransformComponent,
  Vector3,
} from '#/runtime';
import { STROKE_MATERIAL } from './strokes';

export interface DemoObjects {
  /** The parent of all other entities. */
  root: Entity;
  /**
   * The two coloured cubes are its children, so turning this entity swings them around it.
   */
  windmill: Entity;
  /**
   * Starts without instances; the controller adds them as the stroke is drawn.
   */
  stroke: InstancedGeometryComponent;
  /** Can be dragged. */
  ball: Entity;
}

/**
 * Also used as the height of the ball's centre, so that the ball rests on the floor.
 */
const BALL_RADIUS = 0.11;

/** Adds one of every renderable component to a scene, under a root that is not positioned yet. */
export function createDemoObjects(
  scene: Scene,
  models: { lamp: string; spinner: string; tube: string },
): DemoObjects {
  // The transform is attached on creation, so callers can scale the returned entity at once or
  // attach more components, as is done for the jumper.
  const addEntity = (
    parent: Entity | null,
    [x, y, z]: [number, number, number],
    ...components: Component[]
  ) => {
    const transform = TransformComponent.createFromPosition(x, y, z);
    const entity = scene.createEntity({ persistence: PersistenceType.Scene }).attachSynced(transform);
    if (parent) transform.setParent(parent.transform());
    for (const component of components) entity.attachSynced(component);
    return entity;
  };
  const material = (baseColor: number, roughness: number, metalness = 0) =>
    MaterialComponent.create(baseColor, roughness, metalness);

  const root = addEntity(null, [0, 0, 0]);
  // With the lamp from sampleModels, the bulb's centre at 1.36 comes to 0.68 after the half scale.
  // The point light below is a separate entity at 0.64, close to the bulb.
  const lamp = addEntity(root, [-0.45, 0, -0.2], new GLTFModelComponent({ uri: models.lamp }));
  lamp.transform().setScale(0.5);
  addEntity(
    root,
    [-0.45, 0.64, -0.2],
    new PointLightComponent({ color: 0xffb86b, intensity: 1.2, distance: 3 }),
  );
  const jumper = addEntity(root, [0.42, 0, 0.1], new GLTFModelComponent({ uri: models.spinner }));
  jumper.transform().setScale(0.5);
  const mixer = new AnimationMixerComponent();
  jumper.attachSynced(mixer);
  // The name must match the animation clip that sampleModels exports with the spinner.
  mixer.play('Jump');

  const text = addEntity(
    root,
    [0, 0.95, -0.25],
    new TextGeometryComponent({ text: 'Plenoro', font: 'Helvetica', extrusionDepth: 1 }),
    material(0x0088ff, 0.35, 0.1),
  );
  text.transform().setScale(0.14);

  const windmill = addEntity(
    root,
    [0, 0.45, 0],
    BoxGeometryComponent.create(0.06, 0.25, 0.06),
    material(0xffffff, 0.6),
  );
  addEntity(windmill, [0.25, 0, 0], BoxGeometryComponent.createCube(0.11), material(0xff8a5b, 0.45));
  addEntity(windmill, [-0.25, 0, 0], BoxGeometryComponent.createCube(0.11), material(0x2bb3a3, 0.45));

  // Shows a range of materials from polished metal to rough non-metal. The second sphere (i = 1)
  // has x = -0.16, roughness 0.25 and metalness 0.75. The height equals the radius, so the row
  // rests on the floor.
  for (let i = 0; i < 5; i++) {
    const sphere = SphereGeometryComponent.create(0.065, 40, 24);
    addEntity(root, [i * 0.16 - 0.32, 0.065, 0.25], sphere, material(0xe8c36a, i / 4, 1 - i / 4));
  }

  // The tube model supplies the shape that is repeated for each instance, and the material type
  // selects the shader that bends it.
  const stroke = new InstancedGeometryComponent();
  addEntity(
    root,
    [0, 0.75, -0.2],
    new GLTFModelComponent({ uri: models.tube }),
    new MaterialComponent({ type: STROKE_MATERIAL.type, primaryColor: new Vector3(1, 0.25, 0.1) }),
    stroke,
  );

  // Has no parent because feature points are found in the real surroundings; the offset and turn
  // of the root would shift them away from there.
  addEntity(
    null,
    [0, 0, 0],
    new ParticleSystemComponent({
      isPlaying: true,
      haptics: false,
      main: { maxParticles: 3000, startSize: 0.012 },
      renderer: { renderMode: 'Billboard' },
      emission: { type: 'ARFeaturePoints', colorizePoints: true },
      scaleOverLifetime: { lifetime: 6 },
    }),
  );

  // Must be invisible, and must not occlude the real place.
  addEntity(
    root,
    [0.42, 0.8, 0.1],
    BoxGeometryComponent.createCube(0.12),
    MaterialComponent.createOccluder(),
  );

  // The proxy sphere has a radius of 0.165 against the visible 0.11, which makes the ball easier
  // to hit with a finger.
  const ball = addEntity(
    root,
    [0.1, BALL_RADIUS, 0.5],
    SphereGeometryComponent.create(BALL_RADIUS, 48, 32),
    new MaterialComponent({ type: 'UNLIT', baseColor: 0xff00c8 }),
    new SphereProxyGeometryComponent({ radius: BALL_RADIUS * 1.5 }),
  );
  return { root, windmill, stroke, ball };
}
