const STREAM = /\.m3u8(\?|$)/;
const STREAM_TYPE = 'application/vnd.apple.mpegurl';

export const hasNativeHls = () => document.createElement('video').canPlayType(STREAM_TYPE) !== '';

/** Sets a video element's source, lazily loading hls.js where HLS is not supported. Returns a detach function. */
export function attachStream(
  video: HTMLVideoElement,
  uri: string,
  onError: (error: Error) => void,
): () => void {
  let detach = () => {};
  let isDetached = false;
  const fail = (reason?: string) => {
    if (!isDetached) onError(new Error(reason || 'The video cannot be played.'));
  };

  if (!STREAM.test(uri) || hasNativeHls()) {
    const onVideoError = () => fail(video.error?.message);
    video.addEventListener('error', onVideoError);
    video.src = uri;
    detach = () => {
      video.removeEventListener('error', onVideoError);
      video.removeAttribute('src');
      // Aborts the download.
      video.load();
    };
  } else {
    import('hls.js/light').then(
      ({ default: Hls }) => {
        if (isDetached) return;
        let recovered = false;
        const hls = new Hls({ capLevelToPlayerSize: true });
        hls.on(Hls.Events.ERROR, (_, { fatal, type, error }) => {
          if (!fatal) return;
          if (type === Hls.ErrorTypes.MEDIA_ERROR && !recovered) {
            recovered = true;
            hls.recoverMediaError();
          } else fail(error.message);
        });
        hls.loadSource(uri);
        hls.attachMedia(video);
        detach = () => hls.destroy();
      },
      (error: Error) => fail(error.message),
    );
  }
  return () => {
    isDetached = true;
    detach();
  };
}
