import { files } from '#/platform/files';
import { Assets } from '#/renderer/Assets';
import type { Studio } from '#/renderer/Entity';
import { gpuTier } from '#/renderer/gpuTier';
import { Materials } from '#/renderer/Materials';
import { PointCloud } from '#/renderer/PointCloud';
import { tone } from '#/renderer/placeMaterial';
import { reportWarning } from '#/renderer/reportWarning';
import { SceneDeltaReader } from '#/renderer/SceneDeltaReader';
import type { ArEvents, ArModule, CacheLevel, SensorCapture, WorldHit } from '../types';
import { ArRenderer } from './ArRenderer';
import { ArRun, type Emit } from './ArRun';
import { DeviceCamera } from './DeviceCamera';
import { loadPlace, type Place, spareRoom } from './Place';
import { Recording } from './Recording';
import { readSettings } from './settings';
import { worldHits } from './worldHits';

/** The operations of the AR module that need the 3D view. */
export type ViewOperations = Omit<ArModule, 'requestToken' | 'rejectNativePromise' | 'throwNativeException'>;

/** The hit type that the app requests every frame during placement. */
const AIMING = 16;
const LOCALIZING_MS = 1000;
const MEMORY_EVERY_MS = 5000;
const IDENTITY = [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1];

interface Memory {
  usedJSHeapSize: number;
  jsHeapSizeLimit: number;
}

/** The web AR module: uses the device camera, or simulates one in a place loaded from the service. */
export class BrowserAr implements ViewOperations {
  private readonly picture = new ArRenderer();
  private readonly studio: Studio;
  private readonly texts: SceneDeltaReader;
  private readonly sessions = new Set<string>();
  private sessionCount = 0;
  private run: ArRun | undefined;
  /** Outlives `stopAR`; only `stopSensorCapture` ends it. */
  private recording: Recording | undefined;
  private place: Place | undefined;
  /** URL of the current place; empty for the built-in room. */
  private placeUrl = '';
  /** URL of the requested place; empty when the device camera may be used. */
  private requestedUrl = '';
  /** Settles when the place to localize in has loaded. */
  private arriving: Promise<void> = Promise.resolve();
  private estimatesLight = false;

  private frame = 0;
  private last = 0;
  private shortestFrame = 0;
  private memoryToldAt = 0;

  constructor(private readonly emit: Emit) {
    this.studio = {
      assets: new Assets(
        (uri, size) => emit('ASSET_CACHE_COMPLETED_REQUEST', { uri, size }),
        (path) => files.url(path),
      ),
      materials: new Materials(),
      cloud: new PointCloud(),
      viewBit: 1,
    };
    this.texts = new SceneDeltaReader(this.studio, (scene) => this.picture.placed.add(scene.root));
    this.picture.stage.canvas.addEventListener('webglcontextlost', () => emit('RECEIVED_MEMORY_WARNING'));
    document.addEventListener('visibilitychange', () => {
      if (this.run) emit(document.hidden ? 'SESSION_WAS_INTERRUPTED' : 'SESSION_INTERRUPTION_ENDED');
    });
  }

  /** Attaches the view to an element. Returns a detach function. */
  show(host: HTMLElement, withCamera: boolean): () => void {
    const hide = this.picture.show(host, withCamera);
    this.keepDrawing();
    return hide;
  }

  /** Loads the place at a mesh URL: a browser cannot localize at the real location. */
  visit(address: string): void {
    this.requestedUrl = address;
    if (!this.run) return;
    this.run.closeEye();
    this.arriving = this.enter(this.run, address);
  }

  createScene(room: string, _globalSystem: string, localSystem: string): void {
    this.texts.create(room, localSystem);
  }

  deleteScene(room: string): void {
    this.texts.delete(room);
  }

  hideScene(room: string): void {
    this.texts.setShown(room, false);
  }

  showScene(room: string): void {
    this.texts.setShown(room, true);
  }

  async updateView(room: string, materials: string, scene: string): Promise<void> {
    this.texts.update(room, materials, scene);
  }

  async updateCachesWithChanges(levels: Record<string, CacheLevel>): Promise<void> {
    for (const [uri, level] of Object.entries(levels)) if (level === 1) this.studio.assets.dropUnused(uri);
  }

  async prepopulateGLTFRecord(uri: string): Promise<void> {
    await this.studio.assets.models.prepare(uri);
  }

  async clearViewCaches(): Promise<void> {
    this.studio.assets.dropUnused();
  }

  async simulateMemoryWarning(): Promise<void> {
    this.studio.assets.dropUnused();
    this.emit('RECEIVED_MEMORY_WARNING');
  }

  startARWithConfiguration(): void {
    this.run?.dispose();
    const run = new ArRun(this.picture, this.studio.cloud, this.emit);
    this.run = run;
    this.keepDrawing();
    this.arriving = this.open(run).catch((error) => {
      if (this.run === run) run.fail(error.message);
    });
  }

  stopAR(): void {
    this.run?.dispose();
    this.run = undefined;
    this.sessions.clear();
    this.requestedUrl = '';
    this.furnish(undefined, '');
  }

  /** No-op: the browser has a single configuration. */
  setARConfiguration(): void {}

  setTargetFrameRate(framesPerSecond: number): void {
    this.shortestFrame = framesPerSecond > 0 ? 1000 / framesPerSecond : 0;
  }

  async startSensorCapture(target: SensorCapture): Promise<void> {
    if (!this.run) throw new Error('There is nothing to record: the camera is off.');
    if (this.recording) throw new Error('A recording is already going on.');
    const recording = new Recording(target, this.run.eye?.stream ?? this.place?.name);
    this.recording = recording;
    try {
      await recording.ready;
    } catch (error) {
      if (this.recording === recording) this.recording = undefined;
      throw error;
    }
  }

  async stopSensorCapture(): Promise<void> {
    const { recording } = this;
    if (!recording) throw new Error('There is no recording to stop.');
    this.recording = undefined;
    await recording.stop();
  }

  async worldcast(x: number, y: number, flags: number): Promise<WorldHit[]> {
    if (flags & AIMING) this.picture.aimedAt = performance.now();
    return worldHits(this.place?.surfaces.cast(this.picture.rayThrough(x, y).ray), flags);
  }

  async takeSnapshot(): Promise<string> {
    const path = `${files.caches}/snapshots/${Date.now()}.jpg`;
    await files.write(path, await this.picture.snapshot());
    return path;
  }

  async openTarsenTrackingSession(anchor: string): Promise<string> {
    const handle = String(++this.sessionCount);
    this.sessions.add(handle);
    if (!this.requestedUrl) this.visit((await readSettings()).place);
    this.arriving.then(() => setTimeout(() => this.localize(handle, anchor), LOCALIZING_MS));
    return handle;
  }

  async closeTarsenSession(handle: string): Promise<boolean> {
    return this.sessions.delete(handle);
  }

  async setLocalizationAnchors(): Promise<void> {}

  openOnlineTarsenMappingSession = noMapping;
  openOfflineTarsenMappingSession = noMapping;
  convertTarsenMappingSession = noMapping;
  uploadDataFromOfflineTarsenMappingSession = noMapping;

  setAmbientLightEstimation(on: boolean): void {
    this.estimatesLight = on;
  }

  /** No-op: bloom is too expensive on phones. */
  setBloom(): void {}

  setGrayscale(amount: number): void {
    tone.grayscale.value = Number(amount);
    this.picture.toneChanged();
  }

  setDarkness(amount: number): void {
    tone.darkness.value = Number(amount);
    this.picture.toneChanged();
  }

  setMinFeaturePointAccumulationDistance(distance: number): void {
    this.studio.cloud.spacing = distance;
  }

  async getFillRateClass(): Promise<number> {
    return gpuTier();
  }

  async getFeaturePointProximityThreshold(): Promise<number> {
    return 0.1;
  }

  private async open(run: ArRun): Promise<void> {
    const settings = await readSettings();
    const eye = settings.camera && !this.requestedUrl ? await DeviceCamera.open() : undefined;
    // The app may have stopped AR or requested a place in the meantime.
    if (this.run !== run || this.requestedUrl) eye?.close();
    else if (eye) {
      run.openEye(eye);
      this.settle(run, spareRoom(), '');
      return;
    }
    if (this.run === run) await this.enter(run, this.requestedUrl || settings.place);
  }

  /** Loads a place, falling back to the built-in room. */
  private async enter(run: ArRun, address: string): Promise<void> {
    if (this.place && this.placeUrl === address) {
      if (run.place !== this.place) run.enter(this.place);
      return;
    }
    const place = await loadPlace(address).catch((error) => {
      reportWarning('Failed to load the place', error);
      return spareRoom();
    });
    const isWanted = this.run === run && (!this.requestedUrl || this.requestedUrl === address);
    if (isWanted) this.settle(run, place, address);
    else place.dispose();
  }

  private settle(run: ArRun, place: Place, address: string): void {
    this.furnish(place, address);
    run.enter(place);
  }

  private furnish(place: Place | undefined, address: string): void {
    this.picture.setBackground(place, this.run?.eye);
    this.place?.dispose();
    this.place = place;
    this.placeUrl = address;
  }

  private localize(handle: string, anchor: string): void {
    if (!this.sessions.has(handle)) return;
    // The place mesh and the camera are already in map coordinates, so the transform is the identity.
    const result: ArEvents['TRACKING_RESULT_UPDATED'] = {
      sessionHandle: handle,
      anchor,
      localized: true,
      transform: IDENTITY,
    };
    this.emit('TRACKING_RESULT_UPDATED', result);
  }

  private keepDrawing(): void {
    if (this.frame) return;
    this.last = performance.now();
    this.frame = requestAnimationFrame(this.tick);
  }

  private readonly tick = (now: number): void => {
    const isNeeded = this.run !== undefined || this.picture.isShown;
    this.frame = isNeeded ? requestAnimationFrame(this.tick) : 0;
    // Allow for frame timing jitter.
    if (now - this.last < this.shortestFrame - 2) return;
    const delta = Math.max(0, now - this.last) / 1000;
    this.last = now;
    this.run?.update(delta);
    if (this.run?.hasFailed === false && this.recording?.addPose(now / 1000, this.picture.stage.camera)) {
      this.emit('TARSEN_KEYFRAME_ACCEPTED');
    }
    let changed = false;
    let moved = false;
    let throwsShadows = false;
    for (const scene of this.texts.shown) {
      scene.settle(this.run?.time ?? 0, this.picture.stage.halfHeight);
      changed ||= scene.hasChanged;
      moved ||= scene.hasMoved;
      throwsShadows ||= scene.throwsShadows;
      scene.hasChanged = false;
      scene.hasMoved = false;
    }
    this.picture.setShadowed(throwsShadows);
    if (this.estimatesLight) this.picture.stage.setBrightness(this.run?.brightness ?? 1);
    if (this.picture.isShown || this.recording) this.picture.draw(now, changed, moved, this.recording);
    if (now - this.memoryToldAt > MEMORY_EVERY_MS) this.tellMemory(now);
  };

  private tellMemory(now: number): void {
    this.memoryToldAt = now;
    const { memory } = performance as Performance & { memory?: Memory };
    if (!memory) return;
    const { usedJSHeapSize: bytesUsed, jsHeapSizeLimit: totalBytes } = memory;
    this.emit('MEMORY_USAGE_UPDATE', { bytesUsed, totalBytes });
    if (bytesUsed > totalBytes * 0.9) this.simulateMemoryWarning();
  }
}

async function noMapping(): Promise<string> {
  throw new Error('Maps are made from uploaded captures, not on this device.');
}
