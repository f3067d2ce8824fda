import { type ReactNode, useContext, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { VeskContext } from '#/app/services/VeskContext';
import { StatusBarStyler } from '#/core/device/StatusBarStyler';
import { AnalyticsHelper } from '#/core/telemetry/AnalyticsHelper';
import { device } from '#/platform/device';
import { MovingFrame } from '#/platform/motion';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Comments } from '../comments/Comments';
import { Mapbox } from '../map/Mapbox';
import { SpaceShareSheet } from '../share/SpaceShareSheet';
import { getFeedInsets, MAP_BAND } from '../space/getFeedNavigationStyleValues';
import type { SpaceListState } from '../state/SpaceListState';

export interface FeedFrameProps {
  commentsOpen?: boolean;
  shareOpen?: boolean;
  mapExpanded?: boolean;
  setCommentsOpen(open: boolean): void;
  setShareOpen(open: boolean): void;
  enableHideGPSPin: boolean;
  enableHideFeedMap: boolean;
}

interface Props extends FeedFrameProps {
  testID: string;
  /** Of the feed on screen. */
  spaceListState: SpaceListState | undefined;
  lists: ReactNode;
  /** The header and the navigation bar. */
  children: ReactNode;
  /** Rendered above everything else. */
  prompts?: ReactNode;
}

/** What every feed screen has around its lists: the map behind them, and the drawers of the selected space. */
export function FeedFrame({ testID, spaceListState, enableHideFeedMap, ...props }: Props) {
  const { analytics } = useContext(VeskContext);
  const Dimensions = useContext(DimensionsContext);
  const { height, safeAreaTopInset } = Dimensions;
  const selected = spaceListState?.getSelectedSpace();
  const [space, setSpace] = useState(selected);
  // An open drawer keeps its space when a reload or a report selects another one.
  const isHeld = (props.commentsOpen || props.shareOpen) && space && space.id !== selected?.id;
  if (space !== selected && !isHeld) setSpace(selected);
  // Puts the map's center, the selected space, in the middle of the band above the lists.
  const mapOffset = safeAreaTopInset + (MAP_BAND - height) / 2;
  const feed = (
    <>
      {!enableHideFeedMap && (
        <View testID="mapContainer" style={[styles.map, { top: mapOffset, height }]}>
          <Mapbox spaceListState={spaceListState} enableHideGPSPin={props.enableHideGPSPin} />
        </View>
      )}
      <View style={{ marginTop: getFeedInsets({ Dimensions, enableHideFeedMap }).top }}>{props.lists}</View>
      {props.children}
    </>
  );
  return (
    <MovingFrame testID={testID} style={styles.screen}>
      <StatusBarStyler statusBarStyle="light-content" />
      <AnalyticsHelper analytics={analytics} screenName="mapfeed_screen" trace="true" />
      {device.os === 'web' ? (
        feed
      ) : (
        // A phone's screen reader does not stay in an open drawer by itself. If it could collapse, this view would get a
        // native one only while hidden, and the feed would move into it each time.
        <View
          aria-hidden={!!space && !!(props.commentsOpen || props.shareOpen)}
          collapsable={false}
          style={StyleSheet.absoluteFill}
        >
          {feed}
        </View>
      )}
      {space && (
        <>
          <Comments
            id={space.id}
            target="SPACE"
            isOpen={!!props.commentsOpen}
            close={() => props.setCommentsOpen(false)}
          />
          <SpaceShareSheet
            space={space}
            isOpen={!!props.shareOpen}
            close={() => props.setShareOpen(false)}
            isInPublish={false}
          />
        </>
      )}
      {props.prompts}
    </MovingFrame>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.BlackTrue },
  map: { position: 'absolute', left: 0, right: 0, pointerEvents: 'none' },
});
