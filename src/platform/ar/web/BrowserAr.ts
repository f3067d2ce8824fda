import { awaitLoad, isFinalFailure } from '#/loading/keepLoading';
import { files } from '#/platform/files';
import { Assets } from '#/renderer/Assets';
import { gpuTier } from '#/renderer/gpuTier';
import { Materials } from '#/renderer/Materials';
import { PointCloud } from '#/renderer/PointCloud';
import type { RenderResources } from '#/renderer/RenderNode';
import { reportWarning } from '#/renderer/reportWarning';
import { SceneDeltaReader } from '#/renderer/SceneDeltaReader';
import type { ArConfiguration, ArEvents, ArModule, CacheLevel, SensorCapture, WorldHit } from '../types';
import { ArRenderer } from './ArRenderer';
import { ArRun, type Emit } from './ArRun';
import { Coverage } from './Coverage';
import { DeviceCamera } from './DeviceCamera';
import { Minimap } from './Minimap';
import { fallbackPlace, loadPlace, type Place } from './Place';
import { Recording } from './Recording';
import { readSettings } from './settings';
import { preloadRecorder } from './WebCodecsRecorder';
import { worldHits } from './worldHits';

/** The operations of the AR module that need the 3D view. */
export type ViewOperations = Omit<ArModule, 'requestToken' | 'rejectNativePromise' | 'throwNativeException'>;

/** The hit type that the app requests every frame during placement. */
const PLACEMENT_HIT_FLAG = 16;
const LOCALIZING_MS = 1000;
const MEMORY_REPORT_INTERVAL_MS = 5000;
const IDENTITY = [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1];

interface Memory {
  usedJSHeapSize: number;
  jsHeapSizeLimit: number;
}

/** The web AR module: uses the device camera, or simulates one in a place loaded from the service. */
export class BrowserAr implements ViewOperations {
  /** What the current or last recording has covered. */
  private readonly coverage = new Coverage();
  private readonly minimap = new Minimap(this.coverage);
  private readonly renderer = new ArRenderer(this.coverage);
  private readonly resources: RenderResources;
  private readonly deltaReader: SceneDeltaReader;
  private readonly sessions = new Set<string>();
  private sessionCount = 0;
  private run: ArRun | undefined;
  /** Outlives `stopAR`; only `stopSensorCapture` ends it. */
  private recording: Recording | undefined;
  private place: Place | undefined;
  /** URL of the current place; empty for the built-in room. */
  private placeUrl = '';
  /** URL of the place to visit; empty until it is known, and undefined when the device camera may be used. */
  private requestedUrl: string | undefined;
  private estimatesLight = false;

  private frameHandle = 0;
  private lastFrameTime = 0;
  private minFrameInterval = 0;
  private memoryReportedAt = 0;

  constructor(private readonly emit: Emit) {
    this.resources = {
      assets: new Assets(
        (uri, size) => emit('ASSET_CACHE_COMPLETED_REQUEST', { uri, size }),
        (path) => files.url(path),
      ),
      materials: new Materials(),
      cloud: new PointCloud(),
      viewBit: 1,
    };
    this.deltaReader = new SceneDeltaReader(this.resources, (scene) => this.renderer.content.add(scene.root));
    this.renderer.stage.canvas.addEventListener('webglcontextlost', () => emit('RECEIVED_MEMORY_WARNING'));
    document.addEventListener('visibilitychange', () => this.run?.reportInterruption());
  }

  /** Attaches the view to an element. Returns a detach function. */
  show(host: HTMLElement, withCamera: boolean): () => void {
    const detach = this.renderer.show(host, withCamera);
    this.startRenderLoop();
    return detach;
  }

  /** Attaches the minimap of the recording to an element. Returns a detach function. */
  showMinimap(host: HTMLElement): () => void {
    return this.minimap.show(host);
  }

  /**
   * Loads the place at a mesh URL: a browser cannot localize at the real location. An empty URL announces a visit, so
   * that no other place is shown before it. Rejects if there is no such place.
   */
  async visit(url: string): Promise<void> {
    if (!url && this.requestedUrl) return;
    this.requestedUrl = url;
    if (!this.run) return;
    this.run.closeCamera();
    if (!url || url !== this.placeUrl) {
      this.run.place = undefined;
      this.setPlace(undefined, '');
    }
    if (url) await this.loadAndEnter(this.run, url);
  }

  createScene(room: string, _globalSystem: string, localSystem: string): void {
    this.deltaReader.create(room, localSystem);
  }

  deleteScene(room: string): void {
    this.deltaReader.delete(room);
  }

  hideScene(room: string): void {
    this.deltaReader.setShown(room, false);
  }

  showScene(room: string): void {
    this.deltaReader.setShown(room, true);
  }

  async updateView(room: string, materials: string, scene: string): Promise<void> {
    this.deltaReader.update(room, materials, scene);
  }

  async updateCachesWithChanges(levels: Record<string, CacheLevel>): Promise<void> {
    for (const [uri, level] of Object.entries(levels))
      if (level === 1) this.resources.assets.evictUnused(uri);
  }

  async prepopulateGLTFRecord(uri: string): Promise<void> {
    await this.resources.assets.models.preload(uri);
  }

  async clearViewCaches(): Promise<void> {
    this.resources.assets.evictUnused();
  }

  async simulateMemoryWarning(): Promise<void> {
    this.resources.assets.evictUnused();
    this.emit('RECEIVED_MEMORY_WARNING');
  }

  startARWithConfiguration(configuration?: ArConfiguration): void {
    this.run?.dispose();
    // Without lit objects there are no shadows, and the place renders faster.
    this.renderer.stage.setShadowsEnabled(!configuration?.disableEnvironmentLighting);
    const run = new ArRun(this.renderer, this.resources.cloud, this.emit);
    this.run = run;
    this.startRenderLoop();
    this.open(run).catch((error) => {
      if (this.run === run) run.fail(error.message);
    });
  }

  stopAR(): void {
    this.run?.dispose();
    this.run = undefined;
    this.sessions.clear();
    this.requestedUrl = undefined;
    this.setPlace(undefined, '');
  }

  /** No-op: the browser has a single configuration. */
  setARConfiguration(): void {}

  setTargetFrameRate(framesPerSecond: number): void {
    this.minFrameInterval = framesPerSecond > 0 ? 1000 / framesPerSecond : 0;
  }

  async startSensorCapture(target: SensorCapture): Promise<void> {
    if (!this.run) throw new Error('There is nothing to record: the camera is off.');
    if (this.recording) throw new Error('A recording is already going on.');
    const input = this.run.deviceCamera ?? this.place?.name;
    const recording = new Recording(target, input, () => this.emit('SENSOR_CAPTURE_FAILED'));
    this.recording = recording;
    this.coverage.reset(this.renderer.stage.camera.position);
    // A tip may have covered it so far.
    this.renderer.showHint();
    // Otherwise a recording that is stopped at once would contain nothing.
    this.renderer.draw(performance.now(), true, false, this.resources.cloud.tint, recording);
    try {
      await recording.ready;
    } catch (error) {
      if (this.recording === recording) this.recording = undefined;
      recording.stop().catch(() => {});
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
    if (flags & PLACEMENT_HIT_FLAG) this.renderer.aim();
    return worldHits(this.place?.surfaces.cast(this.renderer.rayThrough(x, y).ray), flags);
  }

  async takeSnapshot(): Promise<string> {
    const path = `${files.caches}/snapshots/${Date.now()}.jpg`;
    await files.write(path, await this.renderer.snapshot());
    return path;
  }

  async openTarsenTrackingSession(anchor: string): Promise<string> {
    const handle = String(++this.sessionCount);
    this.sessions.add(handle);
    setTimeout(() => this.localize(handle, anchor), LOCALIZING_MS);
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
    this.renderer.setGrayscale(Number(amount));
  }

  setDarkness(amount: number): void {
    this.renderer.setDarkness(Number(amount));
  }

  setMinFeaturePointAccumulationDistance(distance: number): void {
    this.resources.cloud.spacing = distance;
  }

  async getFillRateClass(): Promise<number> {
    return gpuTier();
  }

  async getFeaturePointProximityThreshold(): Promise<number> {
    return 0.1;
  }

  private get isVisit(): boolean {
    return this.requestedUrl !== undefined;
  }

  private async open(run: ArRun): Promise<void> {
    const settings = await readSettings();
    const deviceCamera = settings.camera && !this.isVisit ? await DeviceCamera.open() : undefined;
    // The app may have stopped AR or requested a place in the meantime.
    if (this.run !== run || this.isVisit) deviceCamera?.close();
    else if (deviceCamera) {
      run.attachCamera(deviceCamera);
      preloadRecorder();
      this.enterPlace(run, fallbackPlace(), '');
      return;
    }
    const url = this.requestedUrl ?? settings.place;
    if (this.run === run && url) await this.loadAndEnter(run, url);
  }

  /** Loads and enters a place. Unless it is a visit, the built-in room replaces one that fails to load. */
  private async loadAndEnter(run: ArRun, url: string): Promise<void> {
    if (this.place && this.placeUrl === url) {
      if (run.place !== this.place) run.enter(this.place);
      return;
    }
    const isCurrent = () => this.run === run && (this.requestedUrl ?? url) === url;
    const place = await awaitLoad(
      () => loadPlace(url),
      (error) => isFinalFailure(error) || !this.isVisit || !isCurrent(),
    ).catch((error) => {
      if (this.isVisit && isCurrent()) throw error;
      reportWarning('Failed to load the place', error);
    });
    if (!isCurrent()) place?.dispose();
    else if (place) this.enterPlace(run, place, url);
    else this.enterPlace(run, fallbackPlace(), '');
  }

  private enterPlace(run: ArRun, place: Place, url: string): void {
    this.setPlace(place, url);
    run.enter(place);
  }

  private setPlace(place: Place | undefined, url: string): void {
    this.renderer.setBackground(place, this.run?.deviceCamera);
    this.place?.dispose();
    this.place = place;
    this.placeUrl = url;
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

  private startRenderLoop(): void {
    if (this.frameHandle) return;
    this.lastFrameTime = performance.now();
    this.frameHandle = requestAnimationFrame(this.tick);
  }

  private readonly tick = (now: number): void => {
    const isNeeded = this.run !== undefined || this.renderer.isShown;
    this.frameHandle = isNeeded ? requestAnimationFrame(this.tick) : 0;
    // Allow for frame timing jitter.
    if (now - this.lastFrameTime < this.minFrameInterval - 2) return;
    const delta = Math.max(0, now - this.lastFrameTime) / 1000;
    this.lastFrameTime = now;
    this.run?.update(delta, this.recording && this.coverage);
    this.recording?.setPaused(this.run?.isMuted ?? false, now / 1000);
    if (this.run?.hasFailed === false && this.recording?.addPose(now / 1000, this.renderer.stage.camera)) {
      this.emit('TARSEN_KEYFRAME_ACCEPTED');
    }
    let changed = false;
    let moved = false;
    let castsShadows = false;
    for (const scene of this.deltaReader.shown) {
      scene.update(this.run?.time ?? 0, this.renderer.stage.halfHeight);
      changed ||= scene.hasChanged;
      moved ||= scene.hasMoved;
      castsShadows ||= scene.castsShadows;
      scene.hasChanged = false;
      scene.hasMoved = false;
    }
    this.renderer.setShadowsVisible(castsShadows);
    if (this.estimatesLight) this.renderer.stage.setBrightness(this.run?.brightness ?? 1);
    if (this.renderer.isShown || this.recording)
      this.renderer.draw(now, changed, moved, this.resources.cloud.tint, this.recording);
    this.minimap.draw(now, this.renderer.stage.camera);
    if (now - this.memoryReportedAt > MEMORY_REPORT_INTERVAL_MS) this.reportMemory(now);
  };

  private reportMemory(now: number): void {
    this.memoryReportedAt = now;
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
