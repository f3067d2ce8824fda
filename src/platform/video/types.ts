import type { ComponentType, Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface PlayerHandle {
  /** Seeks to a time in seconds and keeps playing unless paused. */
  seek(seconds: number): void;
}

export interface PlayerProps {
  ref?: Ref<PlayerHandle>;
  /** A file, or an HLS stream whose URL ends with ".m3u8". */
  source: { uri: string };
  paused?: boolean;
  muted?: boolean;
  /** Playback rate; 1 is normal speed. */
  rate?: number;
  resizeMode?: 'contain' | 'cover' | 'stretch';
  /** Does not interrupt other apps' audio. */
  disableFocus?: boolean;
  /** Transparent instead of black until the first frame. */
  hideShutterView?: boolean;
  style?: StyleProp<ViewStyle>;
  onLoad?: (video: { duration: number }) => void;
  onReadyForDisplay?: () => void;
  /** Playback has begun. May be called again after a pause. */
  onPlaying?: () => void;
  onEnd?: () => void;
  onError?: (error: Error) => void;
}

export interface Video {
  /** Plays a video without controls. */
  Player: ComponentType<PlayerProps>;
}
