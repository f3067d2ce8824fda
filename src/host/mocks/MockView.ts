import type { Quaternion, Vector3, ViewCastHit, ViewInterface, ViewUpdateInfo } from '#/runtime';

/** Renders nothing, and never requests a frame. */
export class MockView implements ViewInterface {
  getPlatformCapabilities(): object {
    return {};
  }

  createScene(): void {}
  deleteScene(): void {}
  hideScene(): void {}
  showScene(): void {}

  async updateView(_frameTimeMs: number, _info: ViewUpdateInfo): Promise<void> {}

  viewcast(): ViewCastHit[] {
    return [];
  }

  viewcastWithRay(): ViewCastHit[] {
    return [];
  }

  disableControls(): void {}
  enableControls(): void {}
  setCursor(): void {}
  focusOnObject(): void {}
  moveDestinationTargetBy(): void {}

  getPosition(out: Vector3): Vector3 {
    return out;
  }

  getQuaternion(out: Quaternion): Quaternion {
    return out;
  }

  setPosition(): void {}
  setQuaternion(): void {}

  requestAnimationFrame(_callback: (time: number) => void): number {
    return -1;
  }

  cancelAnimationFrame(): void {}
}
