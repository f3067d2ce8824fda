/*
 * Shows one gallery at a time under a row of tabs. The index of the chosen tab is the only state:
 * it picks the component to draw and marks the tab as selected. The dimensions container wraps the
 * tabs and the page alike, so components in any gallery can read from it.
 */
import { type ComponentType, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { fonts } from '#/platform/fonts';
import { AppUIKit } from '#/ui/appKit/AppUIKit';
import { DimensionsContextContainer } from '#/ui/appKit/DimensionsContext';
import { Touchable } from '#/ui/appKit/Touchable';
import AppKitGallery from './AppKitGallery';
import MobileGallery from './MobileGallery';
import { PagesGallery } from './PagesGallery';
import PanelKitGallery from './PanelKitGallery';
import RichTextGallery from './RichTextGallery';

const { Colors, SafeAreaView, Text } = AppUIKit;

// Runs when the module is first loaded, ahead of the first render; nothing here waits for it to
// finish.
fonts.load();

/**
 * The order here is the order of the tabs. The names are also React keys, so they have to be
 * unique.
 */
const KITS: [name: string, Page: ComponentType][] = [
  ['App', AppKitGallery],
  ['Panels', PanelKitGallery],
  ['Mobile', MobileGallery],
  ['Pages', PagesGallery],
  ['Rich text', RichTextGallery],
];

/** Shows every component of the UI kits in its states. */
export default function Gallery() {
  const [tabIndex, setTabIndex] = useState(0);
  // An index outside the list would give undefined, and the first gallery stands in for it. Since
  // each tab has a different component type, changing tabs unmounts the old page and its state is
  // lost: coming back starts it afresh.
  const Page = KITS[tabIndex]?.[1] ?? AppKitGallery;
  return (
    <DimensionsContextContainer>
      <SafeAreaView forceInset={{ top: 'always' }} style={styles.root}>
        <View style={styles.tabs}>
          {KITS.map(([name], index) => (
            <Touchable
              key={name}
              state={{ selected: index === tabIndex }}
              onPress={() => setTabIndex(index)}
              style={[styles.tab, index === tabIndex && styles.selected]}
            >
              <Text bold size={14} lineHeight={20} color={index === tabIndex ? Colors.Purple : Colors.Grey}>
                {name}
              </Text>
            </Touchable>
          ))}
        </View>
        <View style={styles.page}>
          <Page />
        </View>
      </SafeAreaView>
    </DimensionsContextContainer>
  );
}

const styles = StyleSheet.create({
  root: { flex: 1, backgroundColor: Colors.White },
  tabs: { flexDirection: 'row', borderBottomWidth: 1, borderBottomColor: Colors.GreyLight2 },
  tab: {
    flex: 1,
    height: 46,
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomWidth: 2,
    borderBottomColor: Colors.White,
  },
  selected: { borderBottomColor: Colors.Purple },
  page: { flex: 1, overflow: 'hidden' },
});
