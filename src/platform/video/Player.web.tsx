import { useEffect, useImperativeHandle, useRef } from 'react';
import { View } from 'react-native';
import { attachStream } from './attachStream';
import type { PlayerProps } from './types';

const OBJECT_FIT = { contain: 'contain', cover: 'cover', stretch: 'fill' } as const;

function play(video: HTMLVideoElement): void {
  video.play().catch((error: DOMException) => {
    // Browsers block autoplay with sound before the first gesture. Fall back to muted playback.
    if (error.name !== 'NotAllowedError' || video.muted) return;
    video.muted = true;
    video.play().catch(() => {});
  });
}

export function Player({
  ref,
  source: { uri },
  paused = false,
  muted = false,
  rate = 1,
  resizeMode = 'contain',
  style,
  onLoad,
  onReadyForDisplay,
  onEnd,
  onError,
}: PlayerProps) {
  const element = useRef<HTMLVideoElement>(null);
  const fail = useRef(onError);
  fail.current = onError;

  useEffect(() => {
    const video = element.current;
    return video ? attachStream(video, uri, (error) => fail.current?.(error)) : undefined;
  }, [uri]);
  useEffect(() => {
    const video = element.current;
    if (!video) return;
    video.muted = muted;
    video.defaultPlaybackRate = rate;
    video.playbackRate = rate;
  }, [muted, rate]);
  // Changing the source stops playback, so the state is reapplied.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useEffect(() => {
    const video = element.current;
    if (!video) return;
    if (paused) video.pause();
    else play(video);
  }, [paused, uri]);
  useImperativeHandle(
    ref,
    () => ({
      seek(seconds) {
        const video = element.current;
        if (!video) return;
        video.currentTime = seconds;
        if (!paused) play(video);
      },
    }),
    [paused],
  );

  return (
    <View style={style}>
      {/* biome-ignore lint/a11y/useMediaCaption: captured videos contain no speech to caption */}
      <video
        ref={element}
        playsInline
        disablePictureInPicture
        preload="auto"
        style={{ width: '100%', height: '100%', objectFit: OBJECT_FIT[resizeMode], pointerEvents: 'none' }}
        onLoadedMetadata={(event) => onLoad?.({ duration: event.currentTarget.duration })}
        onLoadedData={(event) => {
          // Attaching a stream after `play()` pauses the element again.
          if (!paused) play(event.currentTarget);
          onReadyForDisplay?.();
        }}
        onEnded={onEnd}
      />
    </View>
  );
}
