import { useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { screen } from '#/platform/screen';
import { Colors } from '#/ui/appKit/Colors';
import { Icon } from '#/ui/appKit/icons/Icon';
import { SafeAreaView } from '#/ui/appKit/SafeAreaView';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { useBackButton } from '../navigation/useBackButton';
import { LogsPage } from './LogsPage';
import { NetworkPage } from './NetworkPage';
import { PerformancePage } from './PerformancePage';
import { ServicesPage } from './ServicesPage';
import { TarsenPage } from './TarsenPage';
import { TestPage } from './TestPage';

const routes = [
  { key: 'logs', Page: LogsPage },
  { key: 'network', Page: NetworkPage },
  { key: 'test', Page: TestPage },
  { key: 'tarsen', Page: TarsenPage },
  { key: 'perf', Page: PerformancePage },
  { key: 'services', Page: ServicesPage },
];

const getTitle = (key: string) => key.charAt(0).toUpperCase() + key.slice(1);

interface Props {
  visible: boolean;
  toggle: () => void;
}

/** The debug overlay. Reopens on the page that was last shown. */
export function DebugScreen({ visible, toggle }: Props) {
  const [index, setIndex] = useState(0);
  return visible ? <Panel index={index} onIndexChange={setIndex} onClose={toggle} /> : null;
}

interface PanelProps {
  index: number;
  onIndexChange: (index: number) => void;
  onClose: () => void;
}

function Panel({ index, onIndexChange, onClose }: PanelProps) {
  const { width } = screen.window();
  const pages = useRef<ScrollView>(null);
  const [initialIndex] = useState(index);
  const show = (page: number) => pages.current?.scrollTo({ x: page * width, animated: false });
  // biome-ignore lint/correctness/useExhaustiveDependencies: scrolls to the initial page on mount only
  useLayoutEffect(() => show(initialIndex), []);

  useBackButton(onClose);

  return (
    <SafeAreaView style={styles.panel} testID="debug_screen">
      <View style={styles.header}>
        {routes.map(({ key }, page) => (
          <Touchable
            key={key}
            state={{ selected: page === index }}
            style={styles.tab}
            onPress={() => {
              onIndexChange(page);
              show(page);
            }}
          >
            <Text size={14} numberOfLines={1} bold color={page === index ? Colors.White : Colors.Grey}>
              {getTitle(key)}
            </Text>
          </Touchable>
        ))}
        <Touchable label="Close" testID="debug_close" style={styles.close} onPress={onClose}>
          <Icon name="close" size={14} color={Colors.White} />
        </Touchable>
      </View>
      <ScrollView
        ref={pages}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={50}
        onScroll={({ nativeEvent }) => {
          const page = Math.round(nativeEvent.contentOffset.x / width);
          if (page !== index) onIndexChange(page);
        }}
        style={styles.pages}
        contentContainerStyle={styles.content}
      >
        {routes.map(({ key, Page }) => (
          <View key={key} style={{ width, height: '100%' }}>
            <Page />
          </View>
        ))}
      </ScrollView>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  panel: { ...StyleSheet.absoluteFill, zIndex: 1000, backgroundColor: Colors.Black },
  header: { flexDirection: 'row', alignItems: 'center', height: 48, paddingLeft: 8 },
  tab: { height: 48, flexGrow: 1, flexShrink: 1, alignItems: 'center', justifyContent: 'center' },
  close: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  pages: { flex: 1 },
  content: { height: '100%' },
});
