import { Vector3 } from 'three';
import type { InputEmitter } from '../input/InputEmitter';
import { HardwareInputs } from '../input/inputs';
import type { Camera } from './Camera';

export interface AudioContextLike {
  listener: {
    setPosition(x: number, y: number, z: number): void;
    /** Forward, then up. */
    setOrientation(x: number, y: number, z: number, xUp: number, yUp: number, zUp: number): void;
  };
}

let audioContext: AudioContextLike | null = null;

const vector = new Vector3();
const up = new Vector3();

/** Keeps the audio listener at the camera's pose. */
export class AudioManager {
  static setAudioContext(context: AudioContextLike | null): void {
    audioContext = context;
  }

  constructor(inputEmitter: InputEmitter) {
    inputEmitter.on(HardwareInputs.VIEWPORT_UPDATED, (camera: Camera) => {
      if (!audioContext) return;
      const { listener } = audioContext;
      camera.getPosition(vector);
      listener.setPosition(vector.x, vector.y, vector.z);
      camera.getForward(vector);
      camera.getUp(up);
      listener.setOrientation(vector.x, vector.y, vector.z, up.x, up.y, up.z);
    });
  }
}
