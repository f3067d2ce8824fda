import { useContext } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { StatusBarStyler } from '#/core/device/StatusBarStyler';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { AnalyticsHelper } from '#/core/telemetry/AnalyticsHelper';
import { isPublic } from '#/data/spaces/privacySettings';
import type { useSpaces } from '#/data/spaces/spaceQueries';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { HeaderBar } from '#/ui/appKit/HeaderBar';
import { Icon } from '#/ui/appKit/icons/Icon';
import { LoadingOverlay } from '#/ui/appKit/LoadingOverlay';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { ErrorRow } from '#/ui/listRows';
import { ResumedList } from '#/ui/ResumedList';
import { HeaderToast } from '../HeaderToast';
import { RemixParentHeader, type RemixParentHeaderProps } from './RemixParentHeader';
import { RemixSpaceTile } from './RemixSpaceTile';

type RemixList = ReturnType<typeof useSpaces>;

interface Props extends RemixParentHeaderProps {
  list: RemixList;
  remixSpaceLoading: boolean;
  remixSpaceError: string | undefined;
  goBack(): void;
  createRemix(): void;
  selectSpace(spaceID: string): void;
}

function ListState({ list, hasParentFailed, retry }: Pick<Props, 'list' | 'hasParentFailed' | 'retry'>) {
  const { spaces, loading, fetchingMore, error, pageError } = list;
  if (fetchingMore || (loading && !spaces.length)) {
    return <ActivityIndicator aria-label="Loading" size="large" color={Colors.Purple} style={styles.state} />;
  }
  // The header has the button that loads both.
  if (error && hasParentFailed) return null;
  if (error || pageError) return <ErrorRow onRetry={error ? retry : list.fetchMore} />;
  if (spaces.length) return null;
  return (
    <View style={styles.state}>
      <Icon name="layer" size={40} color={Colors.GreyMedium} />
      <Text testID="no_remixes_found" bold size={16} color={Colors.Grey}>
        No Remixes Exist
      </Text>
    </View>
  );
}

export function RemixCollectionPresentational(props: Props) {
  const { parentSpace, list, selectSpace } = props;
  const analytics = useContext(AnalyticsContext);
  const bottom = useContext(DimensionsContext).safeAreaBottomInset || 24;
  const count = parentSpace?.remixes.totalCount || list.spaces[0]?.remixes.totalCount || 0;
  return (
    <View style={styles.screen}>
      <StatusBarStyler statusBarStyle="dark-content" />
      <AnalyticsHelper analytics={analytics} screenName="remix_collection_screen" trace="true" />
      <HeaderBar
        title={`Remixed in ${count} Space${count === 1 ? '' : 's'}`}
        backText=""
        backCallback={() => props.goBack()}
        style={styles.header}
      />
      <ResumedList
        testID="remix_space_list"
        data={list.spaces}
        numColumns={2}
        bounces={false}
        keyExtractor={({ id }) => id}
        renderItem={({ item, index }) => <RemixSpaceTile space={item} index={index} onPress={selectSpace} />}
        fetchMore={list.loading || list.pageError ? undefined : list.fetchMore}
        ListHeaderComponent={<RemixParentHeader {...props} />}
        ListFooterComponent={<ListState {...props} />}
        columnWrapperStyle={styles.row}
        contentContainerStyle={list.spaces.length > 0 && { paddingBottom: bottom + 48 + 24 }}
      />
      {isPublic(parentSpace?.privacy) && (
        <PrimaryButton
          testID="create_remix_button"
          small
          onPress={() => props.createRemix()}
          style={{ button: [styles.create, { bottom }] }}
        >
          <Icon name="layer" size={14} color={Colors.White} />
          <Text bold size={11} lineHeight={16} letterSpacing={2} color={Colors.White} numberOfLines={1}>
            CREATE A REMIX
          </Text>
        </PrimaryButton>
      )}
      <HeaderToast message={props.remixSpaceError} />
      {props.remixSpaceLoading && <LoadingOverlay expanded />}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.White },
  header: { borderBottomWidth: 1, borderBottomColor: Colors.GreyLight2 },
  row: { gap: 24, paddingHorizontal: 24, paddingBottom: 24 },
  state: { alignItems: 'center', gap: 16, padding: 32 },
  create: { position: 'absolute', alignSelf: 'center', gap: 10, paddingHorizontal: 28 },
});
