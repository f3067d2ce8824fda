import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { ActivityIndicator, type ImageResizeMode, StyleSheet, View } from 'react-native';
import { pauseAfter } from '#/loading/keepLoading';
import { appState } from '#/platform/appState';
import { device } from '#/platform/device';
import { network } from '#/platform/network';
import { video } from '#/platform/video';
import type { PlayerHandle, PlayerProps } from '#/platform/video/types';
import { RemoteImage } from '../RemoteImage';
import { getCachedVideoUri as getCachedCopy } from './getCachedVideoUri';
import { getPosterUrl, getStreamUrl } from './streams';

export interface VideoProps extends Omit<PlayerProps, 'ref' | 'source'> {
  ref?: Ref<PlayerHandle>;
  /** Playback id of a streamed video. Takes precedence over all other sources. */
  muxId?: string | null;
  source?: { uri: string };
  /** Playable offline. */
  localSource?: { uri: string };
  /** Plays `source` from a local cache. */
  performPrefetch?: boolean;
  getCachedVideoUri?: (url: string) => Promise<string>;
  /** Shown until the first frame is ready. Streamed videos have their own poster. */
  poster?: string;
  hidePoster?: boolean;
  posterResizeMode?: ImageResizeMode;
  showPosterLoadingIndicator?: boolean;
  /** Mounts the player. If false, only the poster is shown. */
  mountVideo?: boolean;
  loop?: boolean;
}

/** A player that stays hidden until its first frame is ready. */
function RevealedPlayer({ onReadyForDisplay, style, ...other }: PlayerProps) {
  const [ready, setReady] = useState(false);
  return (
    <video.Player
      {...other}
      style={[style, !ready && styles.hidden]}
      onReadyForDisplay={() => {
        setReady(true);
        onReadyForDisplay?.();
      }}
    />
  );
}

/** Restarts a player that has failed, after growing pauses. A lost connection unmounts it until it returns. */
function useRestarts() {
  const [failures, setFailures] = useState(0);
  const [restarts, setRestarts] = useState(0);
  useEffect(() => {
    if (!failures) return;
    const timer = setTimeout(() => setRestarts((count) => count + 1), pauseAfter(failures));
    return () => clearTimeout(timer);
  }, [failures]);
  return { restarts, countFailure: () => setFailures((count) => count + 1), reset: () => setFailures(0) };
}

export function Video({
  ref,
  muxId,
  source,
  localSource,
  performPrefetch,
  getCachedVideoUri = getCachedCopy,
  poster,
  hidePoster,
  posterResizeMode = 'contain',
  showPosterLoadingIndicator,
  mountVideo,
  loop = false,
  onReadyForDisplay,
  onError,
  onEnd,
  style,
  ...other
}: VideoProps) {
  const player = useRef<PlayerHandle>(null);
  const [cachedVideoUri, setCachedVideoUri] = useState('');
  const [state, setState] = useState(appState.current);
  const [isConnected, setConnected] = useState<boolean>();
  const isActive = state === 'active';

  // biome-ignore lint/correctness/useExhaustiveDependencies: the source is fixed on mount
  useEffect(() => {
    let isUnmounted = false;
    const subscriptions: Array<() => void> = [];
    const prepare = async () => {
      if (!muxId && performPrefetch && source?.uri) {
        const uri = await getCachedVideoUri(source.uri);
        if (isUnmounted) return;
        setCachedVideoUri(uri);
      }
      const connected = await network.isConnected();
      if (isUnmounted) return;
      setConnected(connected);
      setState(appState.current());
      subscriptions.push(appState.onChange(setState), network.onChange(setConnected));
    };
    prepare();
    return () => {
      isUnmounted = true;
      for (const unsubscribe of subscriptions) unsubscribe();
    };
  }, []);
  useImperativeHandle(ref, () => ({ seek: (seconds) => player.current?.seek(seconds) }), []);

  const fileUri = performPrefetch ? cachedVideoUri : (localSource ?? source)?.uri;
  const uri = muxId ? getStreamUrl(muxId) : fileUri;
  const posterUri = muxId ? getPosterUrl(muxId) : poster;
  const { restarts, countFailure, reset } = useRestarts();
  const isPlayable = Boolean(mountVideo && uri && (isConnected !== false || localSource));
  const playerProps: PlayerProps = {
    ...other,
    ref: player,
    source: { uri: uri ?? '' },
    style: StyleSheet.absoluteFill,
    // A stream can fail after its metadata has loaded.
    onReadyForDisplay() {
      reset();
      onReadyForDisplay?.();
    },
    onError(error) {
      countFailure();
      onError?.(error);
    },
    onEnd: () => {
      if (loop) player.current?.seek(0);
      onEnd?.();
    },
  };
  return (
    <View style={style}>
      {!hidePoster && !!posterUri && (
        <View style={[StyleSheet.absoluteFill, styles.centered]}>
          <RemoteImage uri={posterUri} resizeMode={posterResizeMode} style={StyleSheet.absoluteFill} />
          {showPosterLoadingIndicator && (
            <ActivityIndicator aria-label="Loading" size="large" color="white" />
          )}
        </View>
      )}
      {isPlayable &&
        (device.os === 'ios' ? (
          isActive && <video.Player key={restarts} {...playerProps} />
        ) : (
          <RevealedPlayer key={restarts} {...playerProps} paused={!isActive || Boolean(other.paused)} />
        ))}
    </View>
  );
}

const styles = StyleSheet.create({
  centered: { alignItems: 'center', justifyContent: 'center' },
  hidden: { opacity: 0 },
});
