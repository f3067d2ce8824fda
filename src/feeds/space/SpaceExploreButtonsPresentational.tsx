import { StyleSheet, View } from 'react-native';
import type { SpaceMin } from '#/data/types';
import { Colors } from '#/ui/appKit/Colors';
import { GradientPill } from '#/ui/appKit/GradientPill';
import { Icon } from '#/ui/appKit/icons/Icon';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { PrimaryButtonText } from '#/ui/appKit/PrimaryButtonText';

export const EXPLORE_BUTTON_WIDTH = 132;

type Notes = Partial<Pick<SpaceMin, 'spatialNotes'>>;

/** @public */
export const shouldShowSpatialNotesBadge = (space: Notes | null | undefined): boolean =>
  (space?.spatialNotes?.totalCount ?? 0) > 0;

interface Props {
  space: Notes;
  enableAR?: boolean;
  goToRemotePlayScreen?(): void;
  goToARScreen?(): void;
  testID?: string;
}

/** The buttons that open a space in 3D or in AR. */
export function SpaceExploreButtonsPresentational({
  space,
  enableAR,
  goToRemotePlayScreen,
  goToARScreen,
  testID,
}: Props) {
  const explore = () => goToRemotePlayScreen?.();
  return (
    <View style={styles.column}>
      {enableAR && goToARScreen && <PrimaryButton small text="ENTER AR" onPress={() => goToARScreen()} />}
      {shouldShowSpatialNotesBadge(space) ? (
        <PrimaryButton small onPress={explore}>
          <View testID={testID} style={styles.row}>
            <PrimaryButtonText text="EXPLORE" />
            <GradientPill height={22} style={BADGE}>
              <Icon name="notes-star" size={12} color={Colors.White} />
            </GradientPill>
          </View>
        </PrimaryButton>
      ) : (
        <PrimaryButton small text="EXPLORE" testID={testID} onPress={explore} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { width: EXPLORE_BUTTON_WIDTH, gap: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  badge: { borderWidth: 1, borderColor: 'rgba(255,255,255,0.7)' },
});

const BADGE = { pill: styles.badge };
