/*
 * Shows a list that scrolls in two directions, a framed thumbnail and a panel that slides in from
 * the bottom edge. The list and the thumbnail work from fixed data, and the one piece of state,
 * whether the panel is open, is flipped by the button and drives both its label and the slide.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { settings } from '#/core/config/settings';
import { AppUIKit } from '#/ui/appKit/AppUIKit';
import { MobileComponents } from '#/ui/mobile/MobileComponents';

const { BrandBackground, Colors, Dimensions, OutlineButton } = AppUIKit;
const { AnimatedContainer, FrameThumbnail, Text, TwoDimensionalList } = MobileComponents;

const { width } = Dimensions.get('window');
/**
 * Shared by the box around the list, the list itself and each place in it, so that one item fills
 * the view exactly.
 */
const HEIGHT = 260;
/**
 * Serves as the height of the panel and as its shift when collapsed. Moved down by exactly its own
 * height, the panel lies wholly below the page, where overflow: 'hidden' cuts it off.
 */
const PANEL_HEIGHT = 120;
const FRAME = {
  type: 'gallery',
  preview: `${settings.assetUrl}/spatial-notes/icons/add_image2.png`,
  aspectRatio: 1,
  contentWidth: 0.8,
  borderRadius: 0.1,
};

/** Pagers, frames and sliders other than the feed. */
export function PagesGallery() {
  const [isOpen, setOpen] = useState(false);
  return (
    <View style={styles.page}>
      <View style={{ height: HEIGHT }}>
        <TwoDimensionalList
          height={HEIGHT}
          width={width}
          parentListProps={{ data: ['Harbour', 'Courtyard', 'Garden'] }}
          childListProps={{
            data: ['morning', 'noon', 'evening'],
            // Called with one parent and one child item, so three places and three times of day
            // give nine pages, such as "Harbour, noon".
            renderItem: ({ parentItem, childItem }) => (
              <BrandBackground style={styles.place}>
                <Text headline>{`${parentItem.data}, ${childItem.data}`}</Text>
              </BrandBackground>
            ),
          }}
        />
      </View>
      <View style={styles.row}>
        <View style={styles.frame}>
          <FrameThumbnail width={100} frameInfo={FRAME} />
        </View>
        <OutlineButton
          fontSize={12}
          lineHeight={12}
          paddingVertical={16}
          paddingHorizontal={20}
          onPress={() => setOpen(!isOpen)}
        >
          {isOpen ? 'Slide it out' : 'Slide it in'}
        </OutlineButton>
      </View>
      <AnimatedContainer
        expanded={isOpen}
        property="translateY"
        valueCollapsed={PANEL_HEIGHT}
        valueExpanded={0}
        height={PANEL_HEIGHT}
        style={styles.panel}
      >
        <Text title>It slid in</Text>
      </AnimatedContainer>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, overflow: 'hidden', backgroundColor: Colors.White },
  place: { width, height: HEIGHT, alignItems: 'center', justifyContent: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', gap: 24, padding: 24 },
  frame: { borderRadius: 16, backgroundColor: Colors.GreyDark },
  panel: { bottom: 0, alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.Purple },
});
