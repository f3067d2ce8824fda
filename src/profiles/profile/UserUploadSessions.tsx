import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { UploadSession } from '#/core/types/UploadSession';
import { LargeSpinner } from '#/feeds/sheetParts';
import { CaptureSessions } from '../CaptureSessions';
import { ProfileSectionHeader } from './ProfileSectionHeader';
import { GRID_GAP, ProfileTile } from './ProfileTile';
import { keyOfItem, type ProfileListItem } from './profileTabs';
import { useUnfinishedSpaces } from './spaceSources';
import type { ProfileActions } from './useProfileActions';

interface Props {
  userID: string;
  skipUpdate: boolean;
  actions: ProfileActions;
}

function Sections({ actions, ...options }: Props & { sessions: readonly UploadSession[] }) {
  const { useAppWhileUploading } = useContext(FlagsContext).settings;
  const { groups, isFirstLoad } = useUnfinishedSpaces({ ...options, useAppWhileUploading }, { first: 6 });
  if (isFirstLoad) return <LargeSpinner />;

  const section = (title: string, items: ProfileListItem[]) =>
    items.length > 0 && (
      <View style={styles.section}>
        <ProfileSectionHeader mainText={title} pillText={items.length} />
        <View style={styles.tiles}>
          {items.map((item) => (
            <ProfileTile key={keyOfItem(item)} {...item} actions={actions} />
          ))}
        </View>
      </View>
    );
  return (
    <>
      {section('Uploading', groups.uploading)}
      {section('Pending', [...groups.pending, ...groups.processing])}
    </>
  );
}

/** The signed-in user's captures that have not become spaces yet. */
export function UserUploadSessions(props: Props) {
  return <CaptureSessions>{(sessions) => <Sections {...props} sessions={sessions} />}</CaptureSessions>;
}

const styles = StyleSheet.create({
  section: { paddingLeft: GRID_GAP, paddingBottom: GRID_GAP },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', columnGap: GRID_GAP, rowGap: 20 },
});
