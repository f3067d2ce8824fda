import { assetUrl } from '#/core/config/assetUrl';

export const TrailersConstants = {
  PLAY_ICON_SRC: assetUrl('trailers/icons/play.png'),
  PAUSE_ICON_SRC: assetUrl('trailers/icons/pause.png'),
  ADD_FRAME_ICON_SRC: assetUrl('trailers/icons/add_frame.png'),
  ADD_CLIP_ICON_SRC: assetUrl('trailers/icons/add_clip.png'),
  DELETE_CLIP_ICON_SRC: assetUrl('trailers/icons/delete.png'),
  CLEAR_ICON_SRC: assetUrl('trailers/icons/clear.png'),
  SAVE_ICON_SRC: assetUrl('trailers/icons/save_white.png'),
  SAVE_CONFIRM_ICON_SRC: assetUrl('trailers/icons/save_confirm.png'),
  PLAY_CELL_SIZE: 48,
  /** The flight from one keyframe to the next, in milliseconds. */
  FRAME_DURATION: 2500,
  /** Of a full trailer, in milliseconds. */
  MAX_DURATION: 30_000,
} as const;

/** The timeline's widths in a window of the given width. */
export function getTimelineWidths(windowWidth: number) {
  const { PLAY_CELL_SIZE, FRAME_DURATION, MAX_DURATION } = TrailersConstants;
  const TIMELINE_PLAY_CONTAINER_WIDTH = Math.min(windowWidth - 40, 336);
  const TIMELINE_WIDTH = Math.round(TIMELINE_PLAY_CONTAINER_WIDTH - PLAY_CELL_SIZE - 12);
  const SEGMENT_TIMELINE_WIDTH = Math.round((TIMELINE_WIDTH * FRAME_DURATION) / MAX_DURATION);
  return { TIMELINE_PLAY_CONTAINER_WIDTH, TIMELINE_WIDTH, SEGMENT_TIMELINE_WIDTH };
}
