import { type ReactNode, useCallback, useMemo, useState } from 'react';
import { type ListRenderItem, StyleSheet, View } from 'react-native';
import { endPauses } from '#/loading/keepLoading';
import { Colors } from '#/ui/appKit/Colors';
import { ListFooter } from '#/ui/listRows';
import { ResumedList } from '#/ui/ResumedList';
import { useStableCallback } from '#/ui/useStableCallback';
import { CreateSpaceTile } from './CreateSpaceTile';
import { ProfileHeader, type ProfileViewProps } from './ProfileHeader';
import { ProfileSectionHeader, SECTION_HEADER_HEIGHT } from './ProfileSectionHeader';
import { GRID_GAP, ProfileTile, useTileWidth } from './ProfileTile';
import { keyOfItem, type ProfileListItem } from './profileTabs';
import { type SpaceSource, useIsOffline } from './spaceSources';

/** The space that the name, the place and "OPTIONS" need below a tile. */
const CAPTION_HEIGHT = 88;

export interface ProfileSection {
  title?: { mainText: string; pillText?: number };
  items: readonly ProfileListItem[];
  hasCreateTile?: boolean;
}

type Row = { key: string; offset: number; length: number } & (
  | { title: NonNullable<ProfileSection['title']> }
  | { section: ProfileSection; start: number }
);

/** Splits sections into title rows and rows of two tiles. */
function layOut(sections: readonly ProfileSection[], spaceHeight: number): Row[] {
  const rows: Row[] = [];
  let offset = 0;
  sections.forEach((section, at) => {
    const { title, items, hasCreateTile } = section;
    if (title) {
      rows.push({ key: `${at}`, offset, length: SECTION_HEADER_HEIGHT, title });
      offset += SECTION_HEADER_HEIGHT;
    }
    for (let start = 0; start < items.length + (hasCreateTile ? 1 : 0); start += 2) {
      rows.push({ key: `${at}:${start}`, offset, length: spaceHeight, section, start });
      offset += spaceHeight;
    }
  });
  return rows;
}

const NO_SECTIONS: readonly ProfileSection[] = [];

interface Props extends ProfileViewProps {
  /** The sections of the header that only the signed-in user has. */
  children?: ReactNode;
  sections?: readonly ProfileSection[];
  /** The paged source of the last section. */
  source?: SpaceSource;
  emptyText?: string;
  /** Where the list starts. */
  offset?: number;
  setOffset?(offset: number): void;
}

/** The virtual two-column list of both profile layouts. */
export function ProfileList({ profile, actions, sections = NO_SECTIONS, source, ...props }: Props) {
  const { isMe } = profile;
  const width = useTileWidth();
  const isOffline = useIsOffline();
  const spaceHeight = Math.ceil(Math.max(1.5 * width, width + CAPTION_HEIGHT));
  const rows = useMemo(() => layOut(sections, spaceHeight), [sections, spaceHeight]);
  const getQuery = useStableCallback(() => source?.query ?? null);
  const retry = useStableCallback(() => {
    if (!profile.user) profile.retry();
    // The requests for captures and drafts repeat by themselves, but may be pausing.
    endPauses();
    if (source?.error) source.retry();
  });
  const [headerHeight, setHeaderHeight] = useState(0);

  const renderItem = useCallback<ListRenderItem<Row>>(
    ({ item: row }) => {
      if ('title' in row) {
        return (
          <View style={styles.row}>
            <ProfileSectionHeader {...row.title} />
          </View>
        );
      }
      const { section, start, length } = row;
      const items = section.items.slice(start, start + 2);
      return (
        <View style={[styles.row, { height: length + 1 }]}>
          {items.map((item, column) => (
            <ProfileTile
              key={keyOfItem(item)}
              {...item}
              index={start + column}
              isMe={isMe}
              actions={actions}
              getQuery={getQuery}
            />
          ))}
          {section.hasCreateTile && items.length < 2 && (
            <CreateSpaceTile width={width} onPress={actions.goToSpaceLog} />
          )}
        </View>
      );
    },
    [actions, getQuery, isMe, width],
  );

  return (
    <ResumedList
      offset={props.offset}
      setOffset={props.setOffset}
      testID="profile_space_list"
      data={rows}
      renderItem={renderItem}
      getItemLayout={(_, index) => {
        const { offset = 0, length = 0 } = rows[index] ?? {};
        return { index, length, offset: headerHeight + offset };
      }}
      initialNumToRender={4}
      windowSize={5}
      bounces={false}
      contentContainerStyle={styles.content}
      ListHeaderComponent={
        <View onLayout={({ nativeEvent }) => setHeaderHeight(nativeEvent.layout.height)}>
          <ProfileHeader profile={profile} actions={actions} onRetry={retry}>
            {props.children}
          </ProfileHeader>
        </View>
      }
      ListFooterComponentStyle={styles.footer}
      ListFooterComponent={
        <View>
          {source && (
            <ListFooter
              loading={source.loading && (source.spaces.length === 0 || Boolean(source.fetchMore))}
              // Without the user, the header has a RETRY for both.
              error={!isOffline && profile.user && source.error}
              onRetry={retry}
              isEmpty={source.spaces.length === 0 && !source.error}
              // Offline, the list may just not be stored.
              emptyText={isOffline ? undefined : props.emptyText}
            />
          )}
        </View>
      }
      fetchMore={source?.loading || source?.error ? undefined : source?.fetchMore}
      onEndReachedThreshold={0.5}
      scrollEventThrottle={props.setOffset ? 300 : 50}
    />
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1 },
  // Rows overlap by a point, so that rounding leaves no seam of the background between them.
  row: {
    marginTop: -1,
    paddingTop: 1,
    paddingHorizontal: GRID_GAP,
    flexDirection: 'row',
    gap: GRID_GAP,
    backgroundColor: Colors.White,
  },
  footer: { flexGrow: 1, marginTop: -1, paddingBottom: 80, backgroundColor: Colors.White },
});
