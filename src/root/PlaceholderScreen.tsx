import { useContext } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { ScreenProps } from '#/core/types/Navigator';
import { inspect } from '#/runtime/logging/inspect';
import { Animations } from '#/ui/appKit/Animations';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { HeaderBar } from '#/ui/appKit/HeaderBar';
import { OutlineButton } from '#/ui/appKit/OutlineButton';
import { Text } from '#/ui/appKit/Text';

const { Configs } = Animations;
const WAYS_ON = ['SPACE_LOG', 'PROFILE', 'NOTIFICATIONS', 'SEARCH', 'SETTINGS', 'FLAGS'];

interface Props extends ScreenProps {
  name: string;
  ref?: unknown;
}

/** Stands for a screen that is not built yet: tells which one, and what it was opened with. */
export function PlaceholderScreen({ navigator, name, ref: _, ...props }: Props) {
  const { safeAreaBottomInset } = useContext(DimensionsContext);
  const { enableAnimatedScreens } = useContext(FlagsContext).settings;
  const slide = enableAnimatedScreens ? Configs.ScreenSlideRight : Configs.OldScreenSlideRight;
  const isFirst = navigator.getHistory().length === 1;
  return (
    <View style={styles.screen}>
      <HeaderBar title={name} backCallback={isFirst ? undefined : () => navigator.popScreen(slide)} />
      <ScrollView contentContainerStyle={[styles.content, { paddingBottom: 24 + safeAreaBottomInset }]}>
        {Object.entries(props).map(([prop, value]) => (
          <Text key={prop} size={14} lineHeight={20} color={Colors.GreyDark}>
            {`${prop}: ${inspect(value)}`}
          </Text>
        ))}
        {WAYS_ON.map((next) => (
          <OutlineButton
            key={next}
            testID={`to_${next}`}
            onPress={() => navigator.pushScreen(navigator.validateScreen({ name: next }), slide)}
            fontSize={14}
            lineHeight={20}
            paddingVertical={10}
          >
            {next}
          </OutlineButton>
        ))}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.White },
  content: { padding: 24, gap: 12 },
});
