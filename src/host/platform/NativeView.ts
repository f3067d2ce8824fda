import type { OxlView } from '#/platform/ar/types';
import { frames } from '#/platform/frames';
import {
  AssetCacheManager,
  AudioComponent,
  log,
  PositionalAudioComponent,
  type Quaternion,
  SynchronizerRegistry,
  type Vector3,
  type ViewCastHit,
  type ViewInterface,
  type ViewUpdateInfo,
  type ViewWithControls,
} from '#/runtime';
import { AudioSync } from './audio/AudioSync';
import { PositionalAudioSync } from './audio/PositionalAudioSync';
import { materialsJson, sceneJson } from './sceneJson';

/** Renders scenes through the AR module. Its camera is the device's, so it cannot be moved or cast into. */
export class NativeView implements ViewInterface, ViewWithControls {
  readonly _controls = {
    isEnabled: () => true,
    setEnabled(_isEnabled: boolean) {},
    update() {},
    moveTo(_position: unknown, _target: unknown, _options?: unknown) {},
    moveDestinationTargetBy(_offset: Vector3) {},
    focusOnObject(_object: unknown) {},
    getPosition: (out: Vector3) => out,
    getQuaternion: (out: Quaternion) => out,
    setPosition(_position: Vector3) {},
    setQuaternion(_quaternion: Quaternion) {},
  };

  private readonly assetCache: AssetCacheManager;
  private readonly synchronizers = new SynchronizerRegistry();

  constructor(private readonly view: OxlView) {
    this.assetCache = AssetCacheManager.getOrCreateSingleton(view);
    this.synchronizers.register(AudioComponent, new AudioSync());
    this.synchronizers.register(PositionalAudioComponent, new PositionalAudioSync());
  }

  getPlatformCapabilities(): object {
    return {};
  }

  createScene(roomName: string, globalCoordinateSystem: string, localCoordinateSystem: string): void {
    this.view.createScene(roomName, globalCoordinateSystem, localCoordinateSystem);
    this.assetCache.notifyCreateScene();
  }

  deleteScene(roomName: string): void {
    this.view.deleteScene(roomName);
    this.assetCache.notifyDeleteScene();
  }

  hideScene(roomName: string): void {
    this.view.hideScene(roomName);
    this.assetCache.notifyHideScene();
  }

  showScene(roomName: string): void {
    this.view.showScene(roomName);
    this.assetCache.notifyShowScene();
  }

  updateView(frameTimeMs: number, info: ViewUpdateInfo): Promise<unknown> {
    const { name, assetLib, scene } = info;
    this.assetCache.notifyUpdateView(frameTimeMs, info);
    if (scene) this.synchronizers.update(scene).catch(warn);
    return this.view.updateView(name, assetLib ? materialsJson(assetLib) : '', scene ? sceneJson(scene) : '');
  }

  requestAnimationFrame(callback: (time: number) => void): number {
    return frames.request(callback);
  }

  cancelAnimationFrame(handle: number): void {
    frames.cancel(handle);
  }

  setCursor(_cursor: string): void {}
  focusOnObject(_object: unknown): void {}
  moveDestinationTargetBy(_offset: Vector3): void {}

  viewcast(): ViewCastHit[] {
    return [];
  }

  viewcastWithRay(): ViewCastHit[] {
    return [];
  }

  getPosition(out: Vector3): Vector3 {
    return out;
  }

  getQuaternion(out: Quaternion): Quaternion {
    return out;
  }

  setPosition(_position: Vector3): void {}
  setQuaternion(_quaternion: Quaternion): void {}
}

function warn(error: unknown): void {
  log.warn('Could not sync an audio component', error);
}
