import { fetchFile } from '#/loading/fetchFile';
import { awaitLoad, isFinalFailure } from '#/loading/keepLoading';
import { loadOnce } from '#/loading/loadOnce';
import type { SoundSource, Sounds } from './types';

let context: AudioContext | undefined;

function getContext(): AudioContext {
  if (context) return context;
  const created = new AudioContext();
  // Browsers let a context run only after a user gesture, and Safari suspends it again after an interruption.
  const wake = () => {
    if (created.state !== 'running') void created.resume();
  };
  for (const gesture of ['pointerup', 'touchend', 'keydown']) {
    window.addEventListener(gesture, wake, { capture: true, passive: true });
  }
  context = created;
  return created;
}

async function download(uri: string): Promise<AudioBuffer> {
  return getContext().decodeAudioData(await (await fetchFile(uri)).arrayBuffer());
}

/** An undecodable file would fail in the same way again. */
const isFinal = (error: unknown) => isFinalFailure(error) || error instanceof DOMException;

/** Decodes each file once. A final failure is not cached. */
const getBuffer = loadOnce((uri: string) => awaitLoad(() => download(uri), isFinal));

/** A source node can be started only once, so each start creates one. */
class BufferSound implements SoundSource {
  onended: (() => void) | null = null;
  private isLooping = false;
  private readonly playing = new Set<AudioBufferSourceNode>();

  constructor(
    private readonly buffer: AudioBuffer,
    private readonly output: AudioNode,
  ) {}

  get loop(): boolean {
    return this.isLooping;
  }

  set loop(loop: boolean) {
    this.isLooping = loop;
    for (const node of this.playing) node.loop = loop;
  }

  start(): void {
    const node = getContext().createBufferSource();
    node.buffer = this.buffer;
    node.loop = this.isLooping;
    node.onended = () => {
      node.disconnect();
      if (this.playing.delete(node) && this.playing.size === 0) this.onended?.();
    };
    node.connect(this.output);
    node.start();
    this.playing.add(node);
  }

  stop(): void {
    for (const node of this.playing) node.stop();
    this.playing.clear();
  }
}

const webAudio: Required<Sounds> = {
  load: async (uri) => new BufferSound(await getBuffer(uri), getContext().destination),
  async load3d(uri) {
    const buffer = await getBuffer(uri);
    const panner = getContext().createPanner();
    panner.connect(getContext().destination);
    return { src: new BufferSound(buffer, panner), panner };
  },
  unload: (source) => source.stop(),
  listener: {
    setPosition: (...position) => context?.listener.setPosition(...position),
    setOrientation: (...axes) => context?.listener.setOrientation(...axes),
  },
};

export const sounds: Sounds = typeof AudioContext === 'undefined' ? {} : webAudio;
