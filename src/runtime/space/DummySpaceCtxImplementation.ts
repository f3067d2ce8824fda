import type { BufferGeometry } from 'three';
import { InputEmitter } from '../input/InputEmitter';
import type { MapDataServiceInterface, SpaceCtx, SpaceCtxInit } from './SpaceCtx';

const ATMOSPHERICS_CHANGED = 'setAtmospherics';

/** A space context with no map data. */
export class DummySpaceCtxImplementation implements SpaceCtx {
  readonly mapID: SpaceCtxInit['mapID'];
  readonly spaceID: SpaceCtxInit['spaceID'];
  readonly creatorID: SpaceCtxInit['creatorID'];
  readonly roomName: SpaceCtxInit['roomName'];
  readonly isEditable: SpaceCtxInit['isEditable'];
  readonly remixParentID: SpaceCtxInit['remixParentID'];
  readonly mapDataService?: MapDataServiceInterface | null = null;

  protected readonly events = new InputEmitter();
  private readonly republish: SpaceCtxInit['makeRepublishableCb'];
  private atmospherics = 'default';

  constructor(description: SpaceCtxInit = {}) {
    this.mapID = description.mapID;
    this.spaceID = description.spaceID;
    this.creatorID = description.creatorID;
    this.roomName = description.roomName;
    this.isEditable = description.isEditable;
    this.remixParentID = description.remixParentID;
    this.republish = description.makeRepublishableCb;
  }

  async getCollisionGeometry(): Promise<readonly BufferGeometry[]> {
    return [];
  }

  async getDefaultSkyTextureURL(): Promise<string | null | undefined> {
    return null;
  }

  makeRepublishable(): void {
    this.republish?.();
  }

  getCurrentAtmospherics(): string {
    return this.atmospherics;
  }

  setAtmospherics(preset: string): void {
    this.atmospherics = preset;
    this.events.emit(ATMOSPHERICS_CHANGED, preset);
  }

  onAtmosphericsChanged(listener: (preset: string) => void): void {
    this.events.on(ATMOSPHERICS_CHANGED, listener);
  }
}
