import type { Scene, ViewUtils } from '#/runtime';
import { createEditAPI, type EditAPI } from './editAPI';

/** Shows the placement proxies while the game is being edited. */
export class EditRuntime {
  private readonly editAPI: EditAPI;

  constructor(viewUtils: ViewUtils, scene: Scene) {
    this.editAPI = createEditAPI(scene, viewUtils);
  }

  api(): EditAPI {
    return this.editAPI;
  }

  start(): void {
    this.editAPI.enableGamePlacement();
  }

  stop(hasFocus: boolean): void {
    this.editAPI.disableGamePlacement(hasFocus);
  }
}
