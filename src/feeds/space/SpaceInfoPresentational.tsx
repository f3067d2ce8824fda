import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { TestText } from '#/core/device/TestText';
import { LinearGradient } from '#/platform/gradient';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { AvatarWithFollowButton } from './AvatarWithFollowButton';
import { getFeedNavigationStyleValues } from './getFeedNavigationStyleValues';
import { SpaceExploreButtonsPresentational } from './SpaceExploreButtonsPresentational';
import { SpaceInfoDetails } from './SpaceInfoDetails';
import { SpaceInfoHeader } from './SpaceInfoHeader';
import { SpaceInfoPOIBadge } from './SpaceInfoPOIBadge';
import { SpaceInfoSocialButtons } from './SpaceInfoSocialButtons';
import type { SpaceInfoViewProps } from './SpaceInfoViewProps';

// The scrims keep white text legible over a bright trailer.
const CLEAR = 'rgba(9,16,43,0)';
const TOP_SCRIM = ['rgba(9,16,43,0.55)', 'rgba(9,16,43,0.3)', CLEAR] as const;
const DARKEST = 'rgba(9,16,43,0.7)';
const BOTTOM_SCRIM = [CLEAR, 'rgba(9,16,43,0.36)', DARKEST] as const;

/** Whether there is no room for a column of buttons, e.g. on a phone held sideways. */
const isLow = ({ height }: SpaceInfoViewProps) => height < 460;
/** What the footer leaves free for the feed's header. */
const HEADER_HEIGHT = 56;

function SpaceInfoTestTexts({ space: { id, creator }, testID, index }: SpaceInfoViewProps) {
  return (
    <>
      <TestText testID={`${testID}_space_id_${index}`}>{id}</TestText>
      <TestText testID={`${testID}_creator_id_${index}`}>{creator.id}</TestText>
      <TestText testID={`${testID}_creator_username_${index}`}>{creator.username}</TestText>
    </>
  );
}

function SpaceInfoUncondensed(props: SpaceInfoViewProps) {
  const { space, height, testID, index, enableHideFeedMap } = props;
  const Dimensions = useContext(DimensionsContext);
  const side = enableHideFeedMap && !Dimensions.isDeviceSizeLarge ? 12 : 24;
  const bottom = enableHideFeedMap ? side : getFeedNavigationStyleValues({ Dimensions }).fullHeight + 24;
  const row = isLow(props) && styles.row;
  return (
    <View style={[styles.box, { height }]}>
      <SpaceInfoTestTexts {...props} />
      <View style={[styles.scrim, styles.bottomScrim]}>
        <LinearGradient colors={BOTTOM_SCRIM} style={styles.fade} />
        {/* Where the navigation bar lifts the footer, the fade rises with it. */}
        {!enableHideFeedMap && <View style={{ height: bottom, backgroundColor: DARKEST }} />}
      </View>
      {enableHideFeedMap ? (
        <LinearGradient
          colors={TOP_SCRIM}
          style={[styles.scrim, { top: 0, height: Dimensions.safeAreaTopInset + 120 }]}
        />
      ) : (
        <SpaceInfoHeader {...props} />
      )}
      <View style={[styles.footer, { left: side, right: side, bottom }]}>
        <View style={[styles.texts, { maxHeight: height - bottom - HEADER_HEIGHT }]}>
          <SpaceInfoPOIBadge
            name={space.pointOfInterest?.name}
            iconColor={Colors.White}
            onPress={props.goToLocationSpaceFeed}
          />
          <SpaceInfoDetails {...props} shouldShowExplores={enableHideFeedMap} />
        </View>
        <View style={styles.controls}>
          <View style={[styles.social, row]}>
            {enableHideFeedMap && (
              <AvatarWithFollowButton {...props} testID={`${testID}_other_profile_avatar_${index}`} />
            )}
            <SpaceInfoSocialButtons {...props} style={row} />
          </View>
          <SpaceExploreButtonsPresentational
            testID={`${testID}_explore_button_${index}`}
            space={space}
            enableAR={props.enableAR}
            goToRemotePlayScreen={props.enterSpaceRemote}
            goToARScreen={props.enterSpaceAR}
          />
        </View>
      </View>
    </View>
  );
}

function SpaceInfoCondensed(props: SpaceInfoViewProps) {
  return (
    <View style={[styles.box, styles.condensed, { height: props.height }, isLow(props) && styles.low]}>
      <SpaceInfoTestTexts {...props} />
      <SpaceInfoHeader {...props} />
      <View style={styles.bubble}>
        <SpaceInfoPOIBadge name={props.space.pointOfInterest?.name} iconColor={Colors.White} />
        <SpaceInfoDetails {...props} />
        <SpaceInfoSocialButtons {...props} />
      </View>
    </View>
  );
}

/** Lays the overlay out for a feed item or, condensed, for remote play. */
export function SpaceInfoPresentational(props: SpaceInfoViewProps) {
  return props.condensed ? <SpaceInfoCondensed {...props} /> : <SpaceInfoUncondensed {...props} />;
}

const styles = StyleSheet.create({
  box: { position: 'absolute', left: 0, right: 0, bottom: 0, pointerEvents: 'box-none' },
  scrim: { position: 'absolute', left: 0, right: 0, pointerEvents: 'none' },
  bottomScrim: { bottom: 0 },
  fade: { height: 480 },
  footer: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'flex-end',
    justifyContent: 'space-between',
    gap: 12,
    pointerEvents: 'box-none',
  },
  texts: { flex: 1, justifyContent: 'flex-end', gap: 12, pointerEvents: 'box-none' },
  controls: { alignItems: 'flex-end', gap: 12, pointerEvents: 'box-none' },
  social: { gap: 12, pointerEvents: 'box-none' },
  row: { flexDirection: 'row' },
  condensed: { justifyContent: 'flex-end', paddingBottom: 84 },
  low: { paddingBottom: 12 },
  bubble: {
    gap: 8,
    marginTop: 8,
    marginHorizontal: 24,
    paddingHorizontal: 24,
    paddingTop: 16,
    paddingBottom: 8,
    borderRadius: 16,
    // Dense enough to hide the text of a note's card, which the viewer shows in the same place.
    backgroundColor: 'rgba(9,16,43,0.88)',
  },
});
