/*
 * Tries the mobile components together on a feed of real spaces. MobileGallery measures the room
 * it has and mounts Screen once the height is known, because the feed items and the drawer
 * positions are computed from it. Screen fetches the spaces once and shows a spinner, an empty
 * state or the feed, with two drawers lying over it. Feed keeps track of the selected item, and
 * only that item mounts its video.
 */
import { useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { settings } from '#/core/config/settings';
import { fonts } from '#/platform/fonts';
import { MovingFrame } from '#/platform/motion';
import { Colors } from '#/ui/appKit/Colors';
import { MobileComponents } from '#/ui/mobile/MobileComponents';
import { TextButton } from '#/ui/panelKit/TextButton';

const {
  DraggableDrawer,
  EmptyStateImage,
  GooglePlacesSearchInput,
  ScreenEdgeButton,
  Text,
  VerticalPagedFeed,
  Video,
} = MobileComponents;

fonts.load();

/**
 * Lists the same fields that QUERY asks for. The response is cast and not checked, so a field
 * added here has to be added to the query as well, or it will be undefined at run time.
 */
interface FeedSpace {
  id: string;
  name: string;
  trailerPlaybackID: string;
}

const QUERY = `{ getSpaces(filters: { first: 10 }) { edges { node { id name trailerPlaybackID } } } }`;

/**
 * Unwraps the edges and nodes of the reply into a plain list. It rejects when the request fails,
 * when the body is not JSON or when `data.getSpaces` is absent; Screen turns each of these into an
 * empty list.
 */
async function fetchSpaces(): Promise<FeedSpace[]> {
  const response = await fetch(settings.graphqlUrl, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: 'ANONYMOUS' },
    body: JSON.stringify({ query: QUERY }),
  });
  const { data } = (await response.json()) as { data: { getSpaces: { edges: { node: FeedSpace }[] } } };
  return data.getSpaces.edges.map(({ node }) => node);
}

function Feed({ spaces, height }: { spaces: FeedSpace[]; height: number }) {
  // The pager and the Up and Down buttons both move this index. The buttons hold it between 0 and
  // the last item: with 10 spaces, Down at 9 stays at 9. Screen draws the feed only for a list
  // with items, so the upper limit cannot become -1.
  const [selected, select] = useState(0);
  return (
    <View style={styles.page}>
      <VerticalPagedFeed
        data={spaces}
        selectedIndex={selected}
        setSelectedIndex={select}
        itemHeight={height}
        windowSize={6}
        showsVerticalScrollIndicator={false}
        keyExtractor={({ id }) => id}
        renderItem={({ item, index }) => (
          <View style={{ height }}>
            <Video
              muxId={item.trailerPlaybackID}
              mountVideo={index === selected}
              loop
              muted
              resizeMode="cover"
              posterResizeMode="cover"
              showPosterLoadingIndicator
              hideShutterView
              style={StyleSheet.absoluteFill}
            />
            <Text headline shadow style={styles.name}>
              {item.name}
            </Text>
          </View>
        )}
      />
      <View style={styles.steps}>
        <TextButton onPress={() => select(Math.max(0, selected - 1))}>Up</TextButton>
        <TextButton onPress={() => select(Math.min(spaces.length - 1, selected + 1))}>Down</TextButton>
      </View>
    </View>
  );
}

/** A three-position drawer over the feed, and a two-state drawer controlled by its parent. */
function Screen({ height }: { height: number }) {
  // Undefined means that the request is still running, an empty list that nothing came or that it
  // failed. The three branches below depend on this difference.
  const [spaces, setSpaces] = useState<FeedSpace[]>();
  // Index into topPositions of the first drawer, which reports a change through onStepWillChange
  // and gets it back as expandedState.
  const [position, setPosition] = useState(0);
  const [isOpen, setOpen] = useState(false);
  const [place, setPlace] = useState('');
  useEffect(() => {
    // The second handler covers a failed request, so the spinner gives way to the empty state and
    // does not turn for ever.
    fetchSpaces().then(setSpaces, () => setSpaces([]));
  }, []);
  // At a height of 800 the first drawer has the tops 710, 400 and 120. The second has 520 when
  // open and 800, the bottom edge, when closed. Each drawer sits in a layer that covers the whole
  // page, and box-none on that layer lets touches beside the drawer reach the feed below. The
  // second layer comes later and so lies over the first.
  return (
    <View style={styles.page}>
      {!spaces && <ActivityIndicator aria-label="Loading" style={styles.page} />}
      {spaces?.length === 0 && (
        <View style={styles.aboveDrawer}>
          <EmptyStateImage
            imageSource={{ uri: `${settings.assetUrl}/spatial-notes/icons/add_image2.png` }}
            mainText="Nothing here yet"
            subText="Spaces show up once they are published."
          />
        </View>
      )}
      {spaces?.length ? <Feed spaces={spaces} height={height} /> : null}
      <ScreenEdgeButton
        side="right"
        text="Details"
        style={{ button: { backgroundColor: Colors.Purple } }}
        onPress={() => setOpen(true)}
      />
      <View style={[StyleSheet.absoluteFill, styles.passThrough]}>
        <DraggableDrawer
          topPositions={[height - 90, height / 2, 120]}
          expandedState={position}
          draggableHeight={20}
          draggableHeaderHeight={60}
          onStepWillChange={setPosition}
          styles={styles.drawer}
        >
          <Text title style={styles.drawerText}>{`Position ${position}`}</Text>
        </DraggableDrawer>
      </View>
      <View style={[StyleSheet.absoluteFill, styles.passThrough]}>
        <DraggableDrawer
          expanded={isOpen}
          topExpanded={height - 280}
          topCollapsed={height}
          draggableHeaderHeight={60}
          onWillExpand={() => setOpen(true)}
          onWillCollapse={() => setOpen(false)}
          styles={[styles.drawer, styles.light]}
        >
          <Text subheader style={[styles.drawerText, { color: Colors.Black }]}>
            Drag or tap to close
          </Text>
          <GooglePlacesSearchInput
            styles={{ container: styles.search }}
            onSelect={(_, { name }) => setPlace(name)}
          />
          <Text style={[styles.drawerText, { color: Colors.Black }]}>{place}</Text>
        </DraggableDrawer>
      </View>
    </View>
  );
}

export default function MobileGallery() {
  // Zero until the first layout event. Waiting for a real height keeps the drawers from starting
  // at negative tops such as 0 - 90.
  const [height, setHeight] = useState(0);
  return (
    <MovingFrame style={styles.page} onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
      {height > 0 && <Screen height={height} />}
    </MovingFrame>
  );
}

/**
 * The bottom padding of aboveDrawer, 90, equals the strip that the first drawer shows in its
 * lowest position, so the empty state is centred in the space left above it.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: 'black' },
  aboveDrawer: { flex: 1, paddingBottom: 90 },
  name: { position: 'absolute', left: 20, bottom: 180 },
  steps: {
    position: 'absolute',
    top: 20,
    right: 12,
    gap: 14,
    borderRadius: 24,
    backgroundColor: 'rgba(9, 16, 43, 0.55)',
  },
  passThrough: { pointerEvents: 'box-none' },
  drawer: { backgroundColor: Colors.GreyDark, borderTopLeftRadius: 24, borderTopRightRadius: 24 },
  light: { backgroundColor: 'white' },
  search: { maxHeight: 170, marginHorizontal: 24, marginTop: 30 },
  drawerText: { textAlign: 'center', marginTop: 20 },
});
