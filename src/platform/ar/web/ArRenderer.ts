import { Group, type Intersection, Mesh, Raycaster, ShadowMaterial, Vector2 } from 'three';
import { isVisible } from '#/renderer/isVisible';
import { tone } from '#/renderer/placeMaterial';
import { Stage } from '#/renderer/Stage';
import { type DeviceCamera, drawCovering } from './DeviceCamera';
import type { Place } from './Place';
import type { Recording } from './Recording';
import { reachesView } from './reachesView';
import { SteeringHint } from './SteeringHint';

interface View {
  host: HTMLElement;
  /** False: render the scene without the camera feed. */
  withCamera: boolean;
}

/** Renders the camera feed, real or simulated, and the scenes over it. */
export class ArRenderer {
  readonly stage = new Stage();
  /** All objects placed in the world. */
  readonly placed = new Group();
  readonly hint = new SteeringHint();
  /** Time of the last hit test at the view center, in milliseconds. */
  aimedAt = 0;
  private readonly views: View[] = [];
  /** Set while rendering a frame that is being recorded. */
  private video: Recording | undefined;
  private place: Place | undefined;
  private eye: DeviceCamera | undefined;
  /** Receives shadows of placed objects over the real camera feed, where the floor is not rendered. */
  private shadows: Mesh | undefined;
  private readonly resizes = new ResizeObserver(() => this.fit());
  private readonly caster = new Raycaster();
  private readonly point = new Vector2();

  constructor() {
    Object.assign(this.stage.canvas.style, { position: 'absolute', inset: '0', pointerEvents: 'none' });
    this.stage.add(this.placed);
  }

  get isShown(): boolean {
    return this.views.length > 0;
  }

  /** Attaches the canvas to an element; the latest host wins. Returns a detach function. */
  show(host: HTMLElement, withCamera: boolean): () => void {
    const view = { host, withCamera };
    this.views.push(view);
    this.arrange();
    return () => {
      this.views.splice(this.views.indexOf(view), 1);
      this.arrange();
    };
  }

  /** Sets the background: the place mesh, or the device camera's feed if there is one. */
  setBackground(place: Place | undefined, eye: DeviceCamera | undefined): void {
    if (eye !== this.eye) this.eye?.video.remove();
    this.eye = eye;
    if (place !== this.place) {
      if (this.place) this.stage.scene.remove(this.place.mesh);
      this.place = place;
      if (place) {
        // Normalize exposure across dark and bright places, including placed objects.
        const strength = Math.min(2.2, Math.max(0.7, 0.5 / place.brightness()));
        this.stage.surroundBy(place.scene, place.start.position, strength);
        this.stage.add(place.mesh);
        this.stage.canvas.animate([{ opacity: 0 }, { opacity: 1 }], 350);
      }
    }
    this.arrange();
  }

  /** Toggles shadows of placed objects, which take a large share of the frame time. */
  setShadowed(isShadowed: boolean): void {
    if (this.place) this.place.mesh.receiveShadow = isShadowed;
    if (this.shadows) this.shadows.visible = isShadowed;
  }

  /** Like `Stage.render`, but also feeds frames to a recording. */
  draw(time: number, changed: boolean, moved: boolean, recording?: Recording): void {
    if (this.eye || !recording) {
      this.stage.render(time, changed, moved);
      return;
    }
    this.video = recording.wantsFrame(time) ? recording : undefined;
    this.stage.render(time, changed || this.video !== undefined, moved, this.renderRecordedFrame);
  }

  /** A ray from the camera through a point of the window. */
  rayThrough(x: number, y: number): Raycaster {
    const { left, top, width, height } = this.stage.canvas.getBoundingClientRect();
    this.point.set(((x - left) / width) * 2 - 1, 1 - ((y - top) / height) * 2);
    this.caster.setFromCamera(this.point, this.stage.camera);
    return this.caster;
  }

  /**
   * Whether a pointer event should move the camera. Touches on a placed object go to the app, as do all touches
   * during placement. The secondary mouse button always moves the camera.
   */
  isFree(event: MouseEvent): boolean {
    const view = this.views.at(-1);
    if (!view || !reachesView(event, view.host)) return false;
    if (event.button === 2) return true;
    if (performance.now() - this.aimedAt < AIMING_MS) return false;
    const hits: Intersection[] = this.rayThrough(event.clientX, event.clientY).intersectObject(this.placed);
    return !hits.some(({ object }) => object instanceof Mesh && object.frustumCulled && isVisible(object));
  }

  toneChanged(): void {
    this.stage.isStale = true;
    if (!this.eye) return;
    const { grayscale, darkness } = tone;
    this.eye.video.style.filter = `grayscale(${grayscale.value}) brightness(${1 - darkness.value})`;
  }

  /** Takes a screenshot of the current frame. */
  async snapshot(): Promise<Blob> {
    const { canvas } = this.stage;
    const picture = document.createElement('canvas');
    [picture.width, picture.height] = [canvas.width, canvas.height];
    const context = picture.getContext('2d', { alpha: false }) as CanvasRenderingContext2D;
    if (this.eye)
      drawCovering(context, this.eye.video, this.eye.video.videoWidth, this.eye.video.videoHeight);
    this.stage.render(performance.now(), true, false);
    context.drawImage(canvas, 0, 0);
    const file = await new Promise<Blob | null>((done) => picture.toBlob(done, 'image/jpeg', 0.9));
    if (!file) throw new Error('The picture could not be taken.');
    return file;
  }

  /**
   * Recordings contain only the place, without placed objects, shadows or toning. So while recording, the place is
   * rendered first and placed objects over it.
   */
  private readonly renderRecordedFrame = (): void => {
    const { renderer, scene, camera, canvas } = this.stage;
    const { shadowMap } = renderer;
    const mesh = this.place?.mesh;
    if (!mesh) return;
    const { grayscale, darkness } = tone;
    const toned = [grayscale.value, darkness.value] as const;
    const haveShadowsMoved = shadowMap.needsUpdate;
    const { visible: isShown, receiveShadow } = mesh;

    mesh.visible = true;
    [grayscale.value, darkness.value] = [0, 0];
    mesh.receiveShadow = false;
    this.placed.visible = false;
    shadowMap.needsUpdate = false;
    renderer.render(scene, camera);
    this.video?.addFrame(canvas);

    [grayscale.value, darkness.value] = toned;
    mesh.receiveShadow = receiveShadow;
    this.placed.visible = true;
    shadowMap.needsUpdate = haveShadowsMoved;
    mesh.visible = false;
    renderer.autoClear = !isShown;
    renderer.render(scene, camera);
    renderer.autoClear = true;
    mesh.visible = isShown;
  };

  private arrange(): void {
    const { stage, place, eye } = this;
    const view = this.views.at(-1);
    const real = view?.withCamera ?? true;
    stage.isStale = true;
    this.resizes.disconnect();
    if (view) {
      if (eye && real) view.host.prepend(eye.video, stage.canvas);
      else view.host.prepend(stage.canvas);
      this.resizes.observe(view.host);
      this.fit();
    } else {
      stage.canvas.remove();
    }
    if (eye && !(view && real)) eye.video.remove();
    if (!real && !stage.scene.environment) stage.surroundEvenly();
    if (place) place.mesh.visible = real && !eye;
    if (view && place && real && !eye) this.hint.show(view.host);
    else this.hint.hide();
    this.shadows?.removeFromParent();
    this.shadows = undefined;
    if (!place || !eye || !real) return;
    this.shadows = new Mesh(place.mesh.geometry, SHADOWS);
    this.shadows.receiveShadow = true;
    stage.add(this.shadows);
  }

  private fit(): void {
    const { host } = this.views.at(-1) ?? {};
    if (host) this.stage.resize(host.clientWidth, host.clientHeight);
  }
}

const AIMING_MS = 300;
const SHADOWS = new ShadowMaterial({ opacity: 0.35, depthWrite: false });
