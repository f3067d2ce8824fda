/*
 * Keeps a scene's sky sphere and ground plane, found by their tag components rather than by stored
 * references, so entities that come from a save or another device are reused. Applying a preset
 * looks it up, makes sure both entities exist, then overwrites their material and geometry state.
 * Visibility is a separate step: a caller that changes the preset follows `SetCurrent` with
 * `SetVisible` and the same key, because the default preset hides the ground. The chosen key is
 * held in the sky's `AtmosphericComponent`.
 */
import { assetUrl } from '#/core/config/assetUrl';
import {
  AtmosphericComponent,
  type Component,
  type ComponentClass,
  type Entity,
  getOrCreateTagComponentClass,
  MaterialComponent,
  PersistenceType,
  PlaneGeometryComponent,
  type Scene,
  SphereGeometryComponent,
  TransformComponent,
  Vector2,
  Vector3,
  VisibleComponent,
  VisibleFilters,
} from '#/runtime';
import { type AtmospherePreset, AtmospherePresetAtKey, DEFAULT_ATMOSPHERE } from './AtmosphericsCatalog';

export const SkyboxTagComponent = getOrCreateTagComponentClass('AtmosphericsSkybox');
export const GroundTagComponent = getOrCreateTagComponentClass('AtmosphericsGround');

const SKY_RADIUS = 500;
const SKY_SEGMENTS = 50;
const GROUND_SIZE = 1000;
const GROUND_HEIGHT = -2;

const groundTexture = (name: string) => assetUrl(`/filter/genericGround_textures/Generic_${name}.png`);

interface Atmosphere {
  sky: Entity;
  ground: Entity;
}

/**
 * Runs `create` only if the component is missing. An existing component keeps its state, so
 * callers that need certain values set them on the result.
 */
function getOrAttach<C extends Component>(entity: Entity, type: ComponentClass<C>, create: () => C): C {
  if (!entity.has(type)) entity.attach(create());
  return entity.get(type);
}

/**
 * The `Remote` mask is given only to a component created here; an existing one keeps its own mask.
 * `isForAll` chooses between `setVisible` and the local `setVisibleHere`.
 */
function showInRemoteView(entity: Entity, visible: boolean, isForAll = true): void {
  const component = getOrAttach(
    entity,
    VisibleComponent,
    () => new VisibleComponent({ mask: VisibleFilters.Remote }),
  );
  if (isForAll) component.setVisible(visible);
  else component.setVisibleHere(visible);
}

/**
 * Half a pair counts as none: the result is null unless both entities exist.
 */
function findEntities(scene: Scene): Atmosphere | null {
  const sky = scene.tryGetFirstWithComponent(SkyboxTagComponent);
  const ground = scene.tryGetFirstWithComponent(GroundTagComponent);
  return sky && ground && { sky, ground };
}

/**
 * Reuses whichever entity exists and creates the other. After any creation the default preset is
 * applied to both, so the sky has a key before anyone reads it.
 */
function ensureEntities(scene: Scene): Atmosphere {
  const existing = findEntities(scene);
  if (existing) return existing;
  const create = (name: string) => scene.createEntity({ name, persistence: PersistenceType.Scene });
  const sky =
    scene.tryGetFirstWithComponent(SkyboxTagComponent) ??
    create('AtmosphericsSkybox').attach(new SkyboxTagComponent());
  let ground = scene.tryGetFirstWithComponent(GroundTagComponent);
  if (!ground) {
    ground = create('AtmosphericsGround').attach(new GroundTagComponent());
    showInRemoteView(ground, true);
  }
  // `SetCurrent` calls `ensureEntities` again. Both tags are attached by now, so that inner call
  // finds the pair and returns; placed before the creation, this line would recurse without end.
  SetCurrent(scene, null, DEFAULT_ATMOSPHERE);
  return { sky, ground };
}

function applyToSky(sky: Entity, key: string, map: string): void {
  getOrAttach(sky, AtmosphericComponent, () => new AtmosphericComponent()).setState({ key });
  // Unlike the ground, the sky is moved back to the origin whenever a preset is applied.
  getOrAttach(sky, TransformComponent, () => new TransformComponent()).setPosition(new Vector3());
  getOrAttach(sky, SphereGeometryComponent, () =>
    SphereGeometryComponent.create(SKY_RADIUS, SKY_SEGMENTS, SKY_SEGMENTS),
  ).setState({ radius: SKY_RADIUS });
  // The viewer is inside the sphere, so its inner faces must be drawn, hence `doubleSided`. Fog is
  // off because at a radius of 500 it would tint the image.
  getOrAttach(sky, MaterialComponent, () => new MaterialComponent({ type: 'SKYBOX' })).setState({
    type: 'SKYBOX',
    baseColor: 0xffffff,
    doubleSided: true,
    fog: false,
    map,
  });
}

function createGroundTransform(): TransformComponent {
  const component = TransformComponent.createFromPosition(0, GROUND_HEIGHT, 0);
  // Normalized, this is (-0.707, 0, 0, 0.707), a turn of -90 degrees about X. It lays a plane that
  // faces +Z flat, facing up.
  component.state().transform.quaternion.set(-1, 0, 0, 1).normalize();
  return component;
}

function applyToGround(ground: Entity, preset: AtmospherePreset): void {
  // An existing transform stays: the user may have moved the ground.
  getOrAttach(ground, TransformComponent, createGroundTransform);
  getOrAttach(ground, PlaneGeometryComponent, () => new PlaneGeometryComponent()).setState({
    width: GROUND_SIZE,
    height: GROUND_SIZE,
    widthSegments: 1,
    heightSegments: 1,
  });
  const packedMap = groundTexture('occlusionRoughnessMetallic');
  // The colours are cloned because the preset's vectors are shared through the catalog; a change
  // to the material's state would otherwise alter the preset.
  getOrAttach(ground, MaterialComponent, () => new MaterialComponent({ type: 'GROUND' })).setState({
    type: 'GROUND',
    map: groundTexture('baseColor'),
    normalMap: groundTexture('normal'),
    roughnessMap: packedMap,
    metalnessMap: packedMap,
    aoMap: null,
    fog: true,
    ourFogDensity: preset.fogDensity,
    ourFogColor: preset.horizonColor.clone(),
    groundColor: preset.groundColor.clone(),
    repeat: new Vector2(2, 2),
  });
}

function GetCurrentKey(scene: Scene): string {
  // Reading can write: in a scene without the two entities this creates them and returns the
  // default key.
  return ensureEntities(scene).sky.get(AtmosphericComponent).state().key;
}

function GetCurrentAtmosphere(scene: Scene): AtmospherePreset {
  return AtmospherePresetAtKey(GetCurrentKey(scene));
}

/** Applies a preset. `skyUrl` is the space's own sky image, which only the default preset shows. */
function SetCurrent(scene: Scene, skyUrl: string | null | undefined, key: string): void {
  // The lookup comes first so that an unknown key throws before any entity is created or changed.
  const preset = AtmospherePresetAtKey(key);
  const { sky, ground } = ensureEntities(scene);
  // A null, undefined or empty `skyUrl` falls back to the preset's image. With the key 'azure',
  // `skyUrl` is ignored.
  applyToSky(sky, key, (key === DEFAULT_ATMOSPHERE && skyUrl) || preset.skyTextureUrl);
  applyToGround(ground, preset);
}

/**
 * The default preset has no ground. AR shows neither entity, whatever is passed here: their masks are stored with them.
 * Hiding creates no entities and is not sent to the other devices, but it is stored with the next save.
 */
function SetVisible(scene: Scene, visible: boolean, key: string): void {
  const entities = visible ? ensureEntities(scene) : findEntities(scene);
  if (!entities) return;
  // The last argument repeats `visible`, so showing goes to everyone and hiding stays on this
  // device. Showing the default preset thus also hides the ground for everyone.
  showInRemoteView(entities.sky, visible, visible);
  showInRemoteView(entities.ground, visible && key !== DEFAULT_ATMOSPHERE, visible);
}

function IsGroundVisible(scene: Scene): boolean {
  const ground = findEntities(scene)?.ground;
  if (!ground) return false;
  const visibility = ground.tryGet(VisibleComponent);
  if (!visibility)
    console.warn('visible component removed from the ground entity, it will always be visible');
  return visibility?.state().visible ?? true;
}

/** Returns null while the ground is hidden. */
function GetGroundHeight(scene: Scene): number | null {
  const ground = scene.tryGetFirstWithComponent(GroundTagComponent);
  // A height of 0 is a valid result, so callers must compare with null rather than test for
  // truthiness.
  return ground && IsGroundVisible(scene) ? ground.transform().state().transform.position.y : null;
}

/** The entities that `SetCurrent` changes. */
function GetEntities(scene: Scene): Entity[] {
  return Object.values(ensureEntities(scene));
}

/** Manages the sky sphere and the ground plane of a scene. */
export const AtmosphericsManager = {
  GetEntities,
  GetCurrentKey,
  GetCurrentAtmosphere,
  SetCurrent,
  SetVisible,
  IsGroundVisible,
  GetGroundHeight,
};
