import { useContext, useEffect, useState } from 'react';
import { ActivityIndicator, FlatList, Pressable, StyleSheet } from 'react-native';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { useBackButton } from '#/app/navigation/useBackButton';
import { isDraft } from '#/data/spaces/privacySettings';
import { completeList } from '#/data/spaces/spaceLists';
import { useSpaces } from '#/data/spaces/spaceQueries';
import type { SpaceMin } from '#/data/types';
import { AnimatedContainer } from '#/ui/appKit/AnimatedContainer';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { HeaderBar } from '#/ui/appKit/HeaderBar';
import { DialogView } from '#/ui/DialogView';
import { ListFooter } from '#/ui/listRows';
import { usePaging } from '#/ui/usePaging';
import { SpaceItemPresentational } from '../tiles/SpaceItemPresentational';

const DRAWER_TOP = 200;
const SLIDE_MS = 250;

interface Props {
  isOpen: boolean;
  close(): void;
  onPick(space: SpaceMin): void;
}

/** The drawer in which the user picks the space that a capture extends. */
export function SpaceAssign({ isOpen, close, onPick }: Props) {
  const { height, safeAreaTopInset } = useContext(DimensionsContext);
  const [isShown, setShown] = useState(isOpen);
  if (isOpen && !isShown) setShown(true);
  useBackButton(close, isOpen);
  if (!isShown) return null;
  const motion = { expanded: isOpen, animateToInitialValue: true, duration: SLIDE_MS };
  return (
    <DialogView label="Assign" isOpen={isOpen} onDismiss={close} style={styles.overlay}>
      <AnimatedContainer
        {...motion}
        property="opacity"
        valueCollapsed={0}
        valueExpanded={0.4}
        style={styles.dim}
      >
        <Pressable role="button" tabIndex={-1} aria-label="Close" onPress={close} style={styles.fill} />
      </AnimatedContainer>
      <AnimatedContainer
        {...motion}
        testID="space_picker"
        property="translateY"
        valueCollapsed={height}
        valueExpanded={DRAWER_TOP}
        height={height - DRAWER_TOP}
        onAnimationComplete={({ finished }) => finished && setShown(isOpen)}
        style={styles.drawer}
      >
        <HeaderBar title="Assign" closeCallback={close} style={{ marginTop: -safeAreaTopInset }} />
        <SpaceGrid onPick={onPick} />
      </AnimatedContainer>
    </DialogView>
  );
}

function SpaceGrid({ onPick }: Pick<Props, 'onPick'>) {
  const { id } = useContext(LoggedInContext);
  const { width } = useContext(DimensionsContext);
  const list = useSpaces({
    variables: completeList(String(id), { first: 6 }),
    fetchPolicy: 'cache-and-network',
  });
  const spaces = list.spaces.filter(({ privacy }) => !isDraft(privacy));
  const { fetchMore, hasMore, loading, error, pageError } = list;
  // A page of drafts adds no rows, so the list would not report its end again.
  const needsPage = spaces.length < 6 && hasMore && !loading && !pageError;
  useEffect(() => {
    if (needsPage) fetchMore();
  });
  const onEndReached = usePaging(spaces.length, loading || pageError ? undefined : fetchMore);

  if (list.isFirstFetch && !error) {
    return (
      <ActivityIndicator aria-label="Loading" size="large" color={Colors.BlueLight} style={styles.fill} />
    );
  }
  return (
    <FlatList
      data={spaces}
      numColumns={2}
      keyExtractor={(space) => space.id}
      columnWrapperStyle={styles.row}
      onEndReached={onEndReached}
      renderItem={({ item, index }) => (
        <SpaceItemPresentational
          space={item}
          index={index}
          width={(width - 72) / 2}
          onPress={() => onPick(item)}
        />
      )}
      ListFooterComponent={
        <ListFooter
          loading={list.fetchingMore}
          error={error ?? pageError}
          onRetry={error ? list.refetch : fetchMore}
          isEmpty={!spaces.length && !hasMore}
          emptyText="No spaces found!"
        />
      }
    />
  );
}

const styles = StyleSheet.create({
  overlay: { ...StyleSheet.absoluteFill, overflow: 'hidden' },
  fill: { flex: 1 },
  dim: { backgroundColor: Colors.BlackTrue },
  drawer: { overflow: 'hidden', borderTopLeftRadius: 32, borderTopRightRadius: 32 },
  row: { gap: 24, paddingHorizontal: 24, paddingBottom: 16 },
});
