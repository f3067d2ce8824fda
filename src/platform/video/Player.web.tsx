import { type RefObject, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { View } from 'react-native';
import { useLatest } from '../hooks/useLatest';
import { getEarlyPlayer } from './getEarlyPlayer';
import { StreamElement } from './StreamElement';
import type { PlayerProps } from './types';

const OBJECT_FIT = { contain: 'contain', cover: 'cover', stretch: 'fill' } as const;

/** A touch whose target is unmounted never ends, and feeds unmount players while they are swiped. */
const TOUCHES_PASS = { pointerEvents: 'none' } as const;

/** Plays a video as soon as the browser allows it, unless it is paused or closed before. */
function play(video: HTMLVideoElement, latest: RefObject<PlayerProps>): void {
  video.play().catch((error: DOMException) => {
    if (error.name !== 'NotAllowedError') return;
    if (!video.muted) {
      // Browsers block autoplay with sound before the first gesture. Fall back to muted playback.
      video.muted = true;
      play(video, latest);
      return;
    }
    // An iPhone in Low Power Mode blocks that as well.
    const touched = new AbortController();
    const retry = () => {
      touched.abort();
      if (video.isConnected && !latest.current.paused) play(video, latest);
    };
    for (const event of ['touchend', 'click'])
      window.addEventListener(event, retry, { signal: touched.signal, capture: true });
  });
}

export function Player(props: PlayerProps) {
  const { ref, source, paused = false, muted = false, rate = 1, resizeMode = 'contain', style } = props;
  const { uri } = source;
  const container = useRef<View>(null);
  const element = useRef<HTMLVideoElement>(null);
  const latest = useLatest(props);

  // React does not render the element, since it may come from the early player.
  useLayoutEffect(() => {
    const stream = getEarlyPlayer()?.claim(uri) ?? new StreamElement(uri);
    const { video } = stream;
    element.current = video;
    (container.current as unknown as HTMLElement).append(video);

    const loaded = () => latest.current.onLoad?.({ duration: video.duration });
    const ready = () => latest.current.onReadyForDisplay?.();
    stream.onError = (error) => latest.current.onError?.(error);
    const listeners = new AbortController();
    const on = (event: keyof HTMLVideoElementEventMap, listener: () => void, once = false) =>
      video.addEventListener(event, listener, { signal: listeners.signal, once });
    on('loadedmetadata', loaded);
    on('loadeddata', () => {
      // Attaching a stream after `play()` pauses the element again.
      if (!latest.current.paused) play(video, latest);
      ready();
    });
    // The event "playing" comes before the first frame has advanced.
    const playing = () => on('timeupdate', () => latest.current.onPlaying?.(), true);
    on('playing', playing);
    on('ended', () => latest.current.onEnd?.());
    if (video.readyState >= video.HAVE_METADATA) loaded();
    if (video.readyState >= video.HAVE_CURRENT_DATA) ready();
    if (video.readyState >= video.HAVE_FUTURE_DATA && !video.paused) playing();

    return () => {
      listeners.abort();
      stream.release();
    };
  }, [uri]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each source has its own element
  useLayoutEffect(() => {
    const video = element.current;
    if (!video) return;
    video.muted = muted;
    video.defaultPlaybackRate = rate;
    video.playbackRate = rate;
    video.style.objectFit = OBJECT_FIT[resizeMode];
  }, [muted, rate, resizeMode, uri]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each source has its own element
  useLayoutEffect(() => {
    const video = element.current;
    if (!video) return;
    if (paused) video.pause();
    else play(video, latest);
  }, [paused, uri]);
  useImperativeHandle(
    ref,
    () => ({
      seek(seconds) {
        const video = element.current;
        if (!video) return;
        video.currentTime = seconds;
        if (!paused) play(video, latest);
      },
    }),
    [paused],
  );

  return <View ref={container} style={[style, TOUCHES_PASS]} />;
}
