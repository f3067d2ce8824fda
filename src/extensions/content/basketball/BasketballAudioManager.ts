import { assetUrl } from '#/core/config/assetUrl';
import { AudioComponent, type Scene } from '#/runtime';
import { BasketballAssets } from './constants';

/** Plays the game's sounds, on this device only. */
export class BasketballAudioManager {
  private readonly shootSound = createSound(BasketballAssets.shootSound);
  private readonly scoreSound = createSound(BasketballAssets.scoreSound);

  mount(scene: Scene): void {
    scene.createEntity({ name: 'Basketball Shoot Sound' }).attach(this.shootSound);
    scene.createEntity({ name: 'Basketball Score Sound' }).attach(this.scoreSound);
  }

  playShootSound(): void {
    this.shootSound.play();
  }

  playScoreSound(): void {
    this.scoreSound.play();
  }
}

function createSound(path: string): AudioComponent {
  return new AudioComponent({ uri: assetUrl(path), autoPlay: false, loop: false });
}
