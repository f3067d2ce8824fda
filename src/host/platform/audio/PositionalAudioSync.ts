import type { SoundLoader, SoundSource } from '#/platform/sounds/types';
import {
  AudioManager,
  type Camera,
  type PositionalAudioComponent,
  Quaternion,
  TransformComponent,
  Vector3,
} from '#/runtime';
import { AudioSync } from './AudioSync';
import { AudioContextContainer } from './sounds';

interface CameraSource {
  getDefaultCamera(): Camera;
}

/** Plays sounds positioned at their entities. */
export class PositionalAudioSync extends AudioSync<PositionalAudioComponent> {
  constructor(cameraSource?: CameraSource, makeLoader?: () => Partial<SoundLoader>) {
    super(makeLoader);
    const { listener } = AudioContextContainer.getContext();
    if (!cameraSource || !listener) return;
    const camera = cameraSource.getDefaultCamera();
    const rotation = camera.getQuaternion(new Quaternion());
    const position = camera.getPosition(new Vector3());
    const forward = new Vector3(0, 0, -1).applyQuaternion(rotation);
    const up = new Vector3(0, 1, 0).applyQuaternion(rotation);
    listener.setPosition(position.x, position.y, position.z);
    listener.setOrientation(forward.x, forward.y, forward.z, up.x, up.y, up.z);
  }

  override async onDeleted(component: PositionalAudioComponent): Promise<void> {
    component._panner?.disconnect();
    await super.onDeleted(component);
    component._panner = null;
  }

  protected override async load(
    component: PositionalAudioComponent,
    loader: Partial<SoundLoader>,
    uri: string,
  ): Promise<SoundSource> {
    if (!loader.load3d) throw new Error(`This device cannot play ${uri}`);
    const { src, panner } = await loader.load3d(uri);
    // The listener follows the camera only once there is a sound that depends on it.
    const { listener } = AudioContextContainer.getContext();
    if (listener) AudioManager.setAudioContext({ listener });
    if (component.isAttached()) {
      const { x, y, z } = component.entity().get(TransformComponent).state().transform.position;
      panner.setPosition(x, y, z);
      component._panner = panner;
    } else {
      panner.disconnect();
    }
    return src;
  }
}
