import type { CacheLevel, OxlView } from '#/platform/ar/types';
import { log } from '../logging/log';
import { MaterialComponent, TEXTURE_MAPS } from '../render/MaterialComponent';
import { GLTFModelComponent } from '../render/renderComponents';
import type { Component, ComponentClass } from '../scene/Component';
import type { SceneDelta } from '../scene/SceneDelta';
import type { EntityID } from '../scene/types';
import type { ViewUpdateInfo } from '../space/ViewInterface';
import { ComponentUtil, type TextureReference } from '../utils/ComponentUtil';
import { Timer } from '../utils/Timer';

type CacheView = Pick<
  OxlView,
  | 'onAssetCacheCompletedRequest'
  | 'onReceiveMemoryWarning'
  | 'updateCachesWithChanges'
  | 'prepopulateGLTFRecord'
>;

interface AssetTrackData {
  readonly uri: string;
  isPersistent: boolean;
  /** The scene entities that use the asset. */
  readonly sceneEntityIDs: Set<EntityID>;
  /** In bytes, once reported by the native cache. */
  size?: number;
}

/** The components of one class, and their state fields that reference assets. */
class AssetConsumers {
  /** The URIs each entity last referenced, so replaced assets can be released. */
  readonly uris = new Map<EntityID, string[]>();

  constructor(
    readonly type: ComponentClass,
    readonly fields: readonly string[],
  ) {}
}

/** In bytes. */
const MEM_CACHE_LIMIT = 314_572_800;

/** Fraction of the memory limit available in each mode. */
const RunningModes = {
  Background: 0,
  SevereLowMemory: 0.3,
  LowMemory: 0.5,
  Economy: 0.7,
  Performance: 1,
} as const;

/** Decides which models and textures the native renderer keeps in memory: the smallest of those in use. */
export class AssetCacheManager {
  static _singleton: AssetCacheManager | null = null;

  private _sceneShown = false;
  private readonly _assets = new Map<string, AssetTrackData>();
  /** Cache level by URI, for the assets that the native cache has reported. */
  private readonly _cacheLevels = new Map<string, CacheLevel>();
  private _memCacheLimit = MEM_CACHE_LIMIT;
  private readonly _reinflateTimer = new Timer(20);
  private readonly consumers = [
    new AssetConsumers(MaterialComponent, TEXTURE_MAPS),
    new AssetConsumers(GLTFModelComponent, ['uri']),
  ];

  static getOrCreateSingleton(view: CacheView): AssetCacheManager {
    AssetCacheManager._singleton ??= new AssetCacheManager(view);
    return AssetCacheManager._singleton;
  }

  constructor(private readonly _oxlView: CacheView) {
    const timer = this._reinflateTimer;
    timer.addProgressEventAtTime(5, () => this.setRunningMode('SevereLowMemory'));
    timer.addProgressEventAtTime(10, () => this.setRunningMode('LowMemory'));
    timer.addProgressEventAtTime(15, () => this.setRunningMode('Economy'));
    timer.addTimeUpEvent(() => this.setRunningMode('Performance'));
    _oxlView.onAssetCacheCompletedRequest((asset) => this.requestInflateAsset(asset));
    _oxlView.onReceiveMemoryWarning(() => this.notifyMemoryWarning());
  }

  notifyCreateScene(): void {
    this.setSceneShown(true);
  }

  notifyShowScene(): void {
    this.setSceneShown(true);
  }

  notifyHideScene(): void {
    this.setSceneShown(false);
  }

  notifyDeleteScene(): void {
    for (const asset of this._assets.values()) asset.sceneEntityIDs.clear();
    for (const { uris } of this.consumers) uris.clear();
    this.setSceneShown(false);
  }

  notifyUpdateView(frameTimeMs: number, { scene }: Pick<ViewUpdateInfo, 'scene'>): void {
    this._reinflateTimer.update(frameTimeMs * 0.001);
    if (scene && this.trackUsage(scene.delta())) this.updateLevels();
  }

  /** Called when the native cache has fetched an asset. */
  requestInflateAsset({ uri, size }: { uri: string; size?: number }): void {
    const asset = this.track(uri);
    if (size) asset.size = size;
    if (!this._cacheLevels.has(uri)) this._cacheLevels.set(uri, 1);
    this.updateLevels();
  }

  /** Keeps an asset in memory even when unused. */
  setPersistentAsset(uri: string): void {
    const asset = this.track(uri);
    if (asset.isPersistent) return;
    asset.isPersistent = true;
    this._oxlView.prepopulateGLTFRecord(uri).catch(warn);
  }

  notifyMemoryWarning(): void {
    this.setRunningMode('Background');
    this._reinflateTimer.start();
  }

  unloadAllAssets(): void {
    this.setMemCacheLimit(0);
  }

  restoreMemCacheLimit(): void {
    this.setMemCacheLimit(MEM_CACHE_LIMIT);
  }

  setMemCacheLimit(bytes: number): void {
    this._memCacheLimit = bytes;
    this.updateLevels();
  }

  _assetsToString(): string {
    const shown = this._sceneShown ? 'Y' : 'N';
    const lines = Array.from(this._assets.values(), ({ uri, size = 'nil', sceneEntityIDs }) => {
      const ids = Array.from(sceneEntityIDs, (id) => `${id}, `).join('');
      return `uri: ${uri}, size: ${size}, scene->entityset: scene (${shown}) entIds: ${ids}\n`;
    });
    return `${lines.join('')}\n`;
  }

  private setRunningMode(mode: keyof typeof RunningModes): void {
    this.setMemCacheLimit(RunningModes[mode] * MEM_CACHE_LIMIT);
  }

  private setSceneShown(isShown: boolean): void {
    this._sceneShown = isShown;
    this.updateLevels();
  }

  private track(uri: string): AssetTrackData {
    let asset = this._assets.get(uri);
    if (!asset) {
      asset = { uri, isPersistent: false, sceneEntityIDs: new Set() };
      this._assets.set(uri, asset);
    }
    return asset;
  }

  /** Returns whether any asset's use count changed. */
  private trackUsage(delta: SceneDelta): boolean {
    let hasChanged = false;
    for (const consumers of this.consumers) {
      const { className } = consumers.type;
      for (const blocks of [delta.getAllNewComponents(), delta.getAllDirtyComponents()]) {
        const components = blocks.get(className);
        if (!components) continue;
        for (const component of components)
          hasChanged = this.trackComponent(consumers, component) || hasChanged;
      }
      if (!delta.getAllDeletedComponents().has(className)) continue;
      delta.forEachDeletedContextOfType(consumers.type, ({ entityID }) => {
        hasChanged = this.setUris(consumers, entityID, []) || hasChanged;
      });
    }
    return hasChanged;
  }

  private trackComponent(consumers: AssetConsumers, component: Component): boolean {
    const id = component.entity().id();
    const state = component.state() as Record<string, TextureReference>;
    const before = consumers.uris.get(id);
    // Most changes are to other fields and happen every frame.
    if (before && consumers.fields.every((field, i) => uriOf(state[field]) === before[i])) return false;
    return this.setUris(
      consumers,
      id,
      consumers.fields.map((field) => uriOf(state[field])),
    );
  }

  private setUris(consumers: AssetConsumers, id: EntityID, uris: string[]): boolean {
    let hasChanged = false;
    for (const uri of consumers.uris.get(id) ?? []) {
      if (uris.includes(uri)) continue;
      hasChanged = this._assets.get(uri)?.sceneEntityIDs.delete(id) || hasChanged;
    }
    for (const uri of uris) {
      if (!uri) continue;
      const { sceneEntityIDs } = this.track(uri);
      if (sceneEntityIDs.has(id)) continue;
      sceneEntityIDs.add(id);
      hasChanged = true;
    }
    if (uris.length > 0) consumers.uris.set(id, uris);
    else consumers.uris.delete(id);
    return hasChanged;
  }

  /** Allocates memory to persistent assets, then to used ones in ascending size until one does not fit. */
  private updateLevels(): void {
    const changes: Record<string, CacheLevel> = {};
    let hasChanges = false;
    const setLevel = (uri: string, level: CacheLevel) => {
      const before = this._cacheLevels.get(uri);
      if (before === undefined || before === level) return;
      this._cacheLevels.set(uri, level);
      changes[uri] = level;
      hasChanges = true;
    };

    const candidates: AssetTrackData[] = [];
    for (const asset of this._assets.values()) {
      if (this.isCandidate(asset)) candidates.push(asset);
      else setLevel(asset.uri, 1);
    }
    candidates.sort(byPriority);
    let remaining = this._memCacheLimit;
    let isFilling = true;
    for (const { uri, isPersistent, size = 0 } of candidates) {
      isFilling = isFilling && (isPersistent || size < remaining);
      if (isFilling) remaining -= size;
      setLevel(uri, isFilling ? 2 : 1);
    }

    if (hasChanges) this._oxlView.updateCachesWithChanges(changes).catch(warn);
  }

  private isCandidate({ uri, isPersistent, size, sceneEntityIDs }: AssetTrackData): boolean {
    if (!this._cacheLevels.has(uri)) return false;
    return isPersistent || (!!size && this._sceneShown && sceneEntityIDs.size > 0);
  }
}

function byPriority(a: AssetTrackData, b: AssetTrackData): number {
  if (a.isPersistent !== b.isPersistent) return a.isPersistent ? -1 : 1;
  return (a.size ?? Number.MAX_VALUE) - (b.size ?? Number.MAX_VALUE);
}

function uriOf(reference: TextureReference): string {
  return ComponentUtil.mapPropToString(reference) ?? '';
}

function warn(error: unknown): void {
  log.warn('Native asset cache call failed', error);
}
