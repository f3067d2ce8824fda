import { memo, useCallback, useContext } from 'react';
import { DimensionsContext, type Layout } from '#/ui/appKit/DimensionsContext';
import { getFeedNavigationStyleValues } from '../space/getFeedNavigationStyleValues';
import { SpaceDrawer, type SpaceDrawerProps } from '../space/SpaceDrawer';

/** The height of the strip above the lists in which the map shows. */
export const MAP_BAND = 132;

/** A list ends above the navigation bar, or starts below the map and runs under the bar. */
export function getResponsiveFeedStyles(
  Dimensions: Layout,
  { enableHideFeedMap }: { enableHideFeedMap?: boolean },
) {
  const reservedHeight = enableHideFeedMap
    ? getFeedNavigationStyleValues({ Dimensions, enableHideFeedMap }).fullHeight
    : Dimensions.safeAreaTopInset + MAP_BAND;
  return { feedStyle: { height: Dimensions.height - reservedHeight } };
}

interface Props extends Omit<SpaceDrawerProps, 'height' | 'openComments' | 'openShare'> {
  setCommentsOpen(open: boolean): void;
  setShareOpen(open: boolean): void;
}

/** A `SpaceDrawer` that is sized for a feed screen and opens that screen's drawers. */
export const FeedList = memo(function FeedList({
  setCommentsOpen,
  setShareOpen,
  focused = true,
  ...props
}: Props) {
  const { height } = getResponsiveFeedStyles(useContext(DimensionsContext), props).feedStyle;
  const openComments = useCallback(() => setCommentsOpen(true), [setCommentsOpen]);
  const openShare = useCallback(() => setShareOpen(true), [setShareOpen]);
  return (
    <SpaceDrawer
      {...props}
      focused={focused}
      height={height}
      openComments={openComments}
      openShare={openShare}
    />
  );
});
