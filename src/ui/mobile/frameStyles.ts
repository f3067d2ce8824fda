import type { ImageStyle, ViewStyle } from 'react-native';

/** A decorative frame that spaces are displayed in. */
export interface FrameInfo {
  type: string;
  /** URL of the preview image. */
  preview: string;
  /** Height divided by width. */
  aspectRatio: number;
  /** The fraction of the frame's size that the content takes, at most 1. */
  contentWidth: number;
  /** Corner radius as a fraction of the content width, at most 0.5. */
  borderRadius: number;
}

export interface FrameStyles {
  wrapper: ImageStyle;
  thumbnail: ImageStyle;
  frame: ImageStyle;
  loading: ViewStyle;
}

const LOADING_SIDE = 40;

const cache = new Map<string, FrameStyles>();

function computeFrameStyles(
  width: number,
  height: number,
  { contentWidth, borderRadius }: FrameInfo,
): FrameStyles {
  const marginVertical = (height * (1 - contentWidth)) / 2;
  const marginHorizontal = (width * (1 - contentWidth)) / 2;
  return {
    wrapper: { width, height },
    thumbnail: {
      width: width * contentWidth,
      height: height * contentWidth,
      marginTop: marginVertical,
      marginBottom: marginVertical,
      marginLeft: marginHorizontal,
      marginRight: marginHorizontal,
      borderRadius: width * contentWidth * borderRadius,
    },
    frame: { width, height, position: 'absolute', top: -height },
    loading: { left: (width - LOADING_SIDE) / 2, top: (height - LOADING_SIDE) / 2 },
  };
}

function memoize(key: string, make: () => FrameStyles): FrameStyles {
  const cached = cache.get(key);
  if (cached) return cached;
  const styles = make();
  cache.set(key, styles);
  return styles;
}

export const getPostThumbnailStyleWithWidth = (width: number, frame: FrameInfo): FrameStyles =>
  memoize(`w_${width}_${frame.type}`, () =>
    computeFrameStyles(Math.floor(width), Math.floor(width * frame.aspectRatio), frame),
  );

export const getPostThumbnailStyleWithHeight = (height: number, frame: FrameInfo): FrameStyles =>
  memoize(`h_${height}_${frame.type}`, () =>
    computeFrameStyles(Math.floor(height / frame.aspectRatio), Math.floor(height), frame),
  );
