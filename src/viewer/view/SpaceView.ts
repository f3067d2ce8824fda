import { Box3, Color, MathUtils, type Quaternion, Ray, SRGBColorSpace, type Vector3 } from 'three';
import { Assets } from '#/renderer/Assets';
import { Materials } from '#/renderer/Materials';
import { PointCloud } from '#/renderer/PointCloud';
import type { RenderResources } from '#/renderer/RenderNode';
import { RenderScene } from '#/renderer/RenderScene';
import { Stage } from '#/renderer/Stage';
import {
  type AssetLib,
  Camera,
  Constants,
  type EntityID,
  type ScreenPoint,
  type SpaceCtx,
  setRayFromCamera,
  type ViewCastHit,
  type ViewInterface,
  type ViewUpdateInfo,
  type ViewWithControls,
  VisibleFilters,
} from '#/runtime';
import { applyAssetDelta, applySceneDelta, defineAssets } from './applyDeltas';
import { castView } from './castView';
import { FrameScheduler } from './FrameScheduler';
import { PlaceView } from './PlaceView';
import { ViewerControls } from './ViewerControls';

/** The vertical field of view in degrees. Portrait needs a larger one to keep a usable horizontal field of view. */
const FIELD_OF_VIEW = { portrait: 74, landscape: 56 };

const { red, green, blue } = Constants.screenClearColor;
const CLEAR_COLOR = new Color().setRGB(red, green, blue, SRGBColorSpace);

const DONE = Promise.resolve();

/** Renders a place and the scene of one layer, with a camera that the user moves. Throws without WebGL. */
export class SpaceView implements ViewInterface, ViewWithControls {
  readonly stage = new Stage();
  /** Covers the canvas and receives the gestures. */
  readonly surface = document.createElement('div');
  readonly frames = new FrameScheduler();
  readonly place: PlaceView;
  readonly _controls: ViewerControls;
  private readonly resources: RenderResources = {
    // A stored scene must not read local files.
    assets: new Assets(
      () => {},
      () => Promise.reject(new Error('The space viewer has no files')),
    ),
    materials: new Materials(),
    cloud: new PointCloud(),
    viewBit: VisibleFilters.Remote,
  };
  private scene: RenderScene | undefined;
  private assetLib: AssetLib | undefined;
  private camera = new Camera();
  private readonly ray = new Ray();

  constructor(space: SpaceCtx, onContextChange: (isLost: boolean) => void) {
    const { stage, surface } = this;
    stage.renderer.setClearColor(CLEAR_COLOR, 1);
    stage.canvas.addEventListener('webglcontextlost', () => onContextChange(true));
    stage.canvas.addEventListener('webglcontextrestored', () => {
      // The environment map was a render target, and its contents were lost with the context.
      stage.scene.environment = null;
      stage.renderer.setClearColor(CLEAR_COLOR, 1);
      stage.needsRender = true;
      onContextChange(false);
    });
    surface.style.cssText = 'position: absolute; inset: 0; outline: none';
    surface.tabIndex = 0;
    // After a click, walking with the keys would otherwise bring up the focus ring.
    surface.onfocus = () => {
      surface.dataset.ring = surface.matches(':focus-visible') ? 'on' : 'off';
    };
    surface.role = 'application';
    surface.ariaLabel = '3D view. Move with the arrow keys, turn with Q and E.';
    surface.dataset.testid = 'viewer_canvas';
    this.place = new PlaceView(stage, space);
    this._controls = new ViewerControls(stage.camera, surface, this.place);
  }

  resize(width: number, height: number): void {
    const { camera } = this.stage;
    const wideness = MathUtils.smoothstep(width / height, 0.5, 1.5);
    camera.fov = MathUtils.lerp(FIELD_OF_VIEW.portrait, FIELD_OF_VIEW.landscape, wideness || 0);
    this.stage.resize(width, height);
  }

  /**
   * Advances the controls. Returns a new camera object if it changed, because input events keep a reference to
   * theirs.
   */
  updateCamera(frameTimeMs: number, keys: ReadonlySet<string>): Camera {
    this.place.updateBounds();
    this._controls.update(frameTimeMs / 1000, keys);
    return this.currentCamera();
  }

  getPlatformCapabilities(): object {
    return {};
  }

  createScene(_room: string, _globalSystem: string, localSystem: string): void {
    this.deleteScene();
    this.scene = new RenderScene(this.resources, localSystem);
    this.stage.add(this.scene.root);
  }

  deleteScene(): void {
    if (this.scene) this.stage.releaseSharedTexture(this.scene.root);
    this.scene?.dispose();
    this.scene = undefined;
    this.resources.assets.evictUnused();
    this.stage.needsRender = true;
  }

  hideScene(): void {
    this.scene?.setShown(false);
  }

  showScene(): void {
    this.scene?.setShown(true);
  }

  updateView(_frameTimeMs: number, { assetLib, scene }: ViewUpdateInfo): Promise<unknown> {
    const { stage, resources, scene: renderScene } = this;
    if (renderScene && assetLib) {
      if (assetLib === this.assetLib) applyAssetDelta(assetLib, resources, renderScene);
      else defineAssets(assetLib, resources);
      this.assetLib = assetLib;
    }
    if (renderScene && scene) applySceneDelta(scene, renderScene);
    const now = performance.now();
    renderScene?.update(now / 1000, stage.halfHeight);
    if (document.hidden) return DONE;

    this.place.update(renderScene?.needsLight ?? false, renderScene?.castsShadows ?? false);
    // The layer may have moved the camera during its step.
    stage.camera.updateMatrixWorld();
    stage.render(now, renderScene?.hasChanged ?? false, renderScene?.hasMoved ?? false);
    if (renderScene) {
      renderScene.hasChanged = false;
      renderScene.hasMoved = false;
    }
    return DONE;
  }

  requestAnimationFrame(callback: (time: number) => void): number {
    return this.frames.request(callback);
  }

  cancelAnimationFrame(handle: number): void {
    this.frames.cancel(handle);
  }

  setCursor(cursor: string): void {
    this.surface.style.cursor = cursor;
  }

  viewcast(point: ScreenPoint): ViewCastHit[] {
    return this.viewcastWithRay(setRayFromCamera(this.ray, this.currentCamera(), point));
  }

  viewcastWithRay(ray: Ray): ViewCastHit[] {
    return this.scene ? castView(ray, this.scene, this.place) : [];
  }

  getBounds(id: EntityID): Box3 {
    return this.scene?.boundsOf(id) ?? new Box3();
  }

  focusOnObject(target: unknown): void {
    this._controls.focusOnObject(target);
  }

  moveDestinationTargetBy(offset: Vector3): void {
    this._controls.moveDestinationTargetBy(offset);
  }

  getPosition(out: Vector3): Vector3 {
    return this._controls.getPosition(out);
  }

  getQuaternion(out: Quaternion): Quaternion {
    return this._controls.getQuaternion(out);
  }

  setPosition(position: Vector3): void {
    this._controls.setPosition(position);
  }

  setQuaternion(quaternion: Quaternion): void {
    this._controls.setQuaternion(quaternion);
  }

  dispose(): void {
    this.deleteScene();
    this._controls.dispose();
    this.place.dispose();
    this.stage.dispose();
    this.surface.remove();
  }

  private currentCamera(): Camera {
    const { camera } = this.stage;
    camera.updateMatrixWorld();
    const { matrixWorld, projectionMatrix } = camera;
    const isSame =
      this.camera.getWorldMatrix().equals(matrixWorld) &&
      this.camera.getProjectionMatrix().equals(projectionMatrix);
    if (!isSame) this.camera = new Camera(matrixWorld.clone(), projectionMatrix.clone());
    return this.camera;
  }
}
