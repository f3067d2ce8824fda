import { memo, useContext } from 'react';
import { DimensionsContext, type Layout } from '#/ui/appKit/DimensionsContext';
import { useStableCallback } from '#/ui/useStableCallback';
import { getFeedInsets } from '../space/getFeedNavigationStyleValues';
import { SpaceDrawer, type SpaceDrawerProps } from '../space/SpaceDrawer';

export function getResponsiveFeedStyles(
  Dimensions: Layout,
  { enableHideFeedMap }: { enableHideFeedMap?: boolean },
) {
  const { top, bottom } = getFeedInsets({ Dimensions, enableHideFeedMap });
  return { feedStyle: { height: Dimensions.height - top - bottom } };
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
  const open = (setOpen: (open: boolean) => void) => {
    const { spaceListState } = props;
    // A reload clears the selection, but the drawers are those of the selected space.
    if (!spaceListState?.getSelectedSpace()) {
      spaceListState?.setSelectedSpaceIndex(spaceListState.selectedSpaceIndex);
    }
    setOpen(true);
  };
  const openComments = useStableCallback(() => open(setCommentsOpen));
  const openShare = useStableCallback(() => open(setShareOpen));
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
