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

function framed(width: number, height: number, { contentWidth, borderRadius }: FrameInfo): FrameStyles {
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

function once(key: string, make: () => FrameStyles): FrameStyles {
  const held = cache.get(key);
  if (held) return held;
  const made = make();
  cache.set(key, made);
  return made;
}

export const getPostThumbnailStyleWithWidth = (width: number, frame: FrameInfo): FrameStyles =>
  once(`w_${width}_${frame.type}`, () =>
    framed(Math.floor(width), Math.floor(width * frame.aspectRatio), frame),
  );

export const getPostThumbnailStyleWithHeight = (height: number, frame: FrameInfo): FrameStyles =>
  once(`h_${height}_${frame.type}`, () =>
    framed(Math.floor(height / frame.aspectRatio), Math.floor(height), frame),
  );
