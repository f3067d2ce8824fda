import { messageOf } from '#/core/messageOf';
import type { SoundLoader, SoundSource } from '#/platform/sounds/types';
import { type AudioComponent, log, type ViewSynchronizer } from '#/runtime';
import { AudioLoader } from './sounds';

/** The playback state of one component. */
interface Track {
  readonly loader: Partial<SoundLoader>;
  /** The URI last requested; empty if the next update must load it. */
  uri: string;
  source: SoundSource | null;
}

/** Plays the sounds of audio components according to their state and play flags. */
export class AudioSync<C extends AudioComponent = AudioComponent> implements ViewSynchronizer<C> {
  private readonly tracks = new WeakMap<C, Track>();

  constructor(private readonly makeLoader: () => Partial<SoundLoader> = () => new AudioLoader()) {}

  onNew(component: C): Promise<void> {
    return this.update(component);
  }

  onDirty(component: C): Promise<void> {
    return this.update(component);
  }

  async onDeleted(component: C): Promise<void> {
    const track = this.tracks.get(component);
    this.tracks.delete(component);
    if (track?.source) track.loader.unload?.(track.source);
  }

  protected async load(_component: C, loader: Partial<SoundLoader>, uri: string): Promise<SoundSource> {
    if (!loader.load) throw new Error(`This device cannot play ${uri}`);
    return loader.load(uri);
  }

  private async update(component: C): Promise<void> {
    const { uri, loop } = component.state();
    let track = this.tracks.get(component);
    if (!track) {
      track = { loader: this.makeLoader(), uri: '', source: null };
      this.tracks.set(component, track);
    }
    if (uri && uri !== track.uri) {
      track.uri = uri;
      await this.start(component, track, uri);
    } else if (track.source) {
      track.source.loop = loop;
      play(component, track, track.source);
    }
  }

  private async start(component: C, track: Track, uri: string): Promise<void> {
    try {
      const source = await this.load(component, track.loader, uri);
      // It may have been removed, or given another sound, while this one was loading.
      if (this.tracks.get(component) !== track || track.uri !== uri) {
        track.loader.unload?.(source);
        return;
      }
      track.source = source;
      source.loop = component.state().loop;
      source.onended = () => {
        if (track.source !== source) return;
        stop(track, source);
        component.isPlaying = false;
      };
      play(component, track, source);
    } catch (error) {
      log.warn(messageOf(error));
    }
  }
}

function play(component: AudioComponent, track: Track, source: SoundSource): void {
  const { isPlaying, shouldPlay } = component;
  if (component.state().loop && isPlaying === shouldPlay) return;
  if (shouldPlay) source.start();
  else if (isPlaying) stop(track, source);
  component.isPlaying = shouldPlay;
}

/** Unloads the sound, so playing it again reloads it. */
function stop(track: Track, source: SoundSource): void {
  track.source = null;
  track.uri = '';
  source.stop();
  track.loader.unload?.(source);
}
