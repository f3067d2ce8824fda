import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AUTH_SCREENS } from '#/core/constants/accountConstants';
import type { ScreenProps } from '#/core/types/Navigator';
import { Colors } from '#/ui/appKit/Colors';
import { HorizontalSwiper } from '#/ui/appKit/HorizontalSwiper';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { useWindowSize } from '#/ui/appKit/useWindowSize';
import { SignedOutLayout } from '../views/SignedOutLayout';

const PAGES = [
  ['Keep the places\nyou love', 'Walk through a place with your phone, and it becomes a space in 3D.'],
  ['Step into someone\nelse’s world', 'Look around cafés, gardens and workshops as if you were there.'],
  [
    'Make something\nin it together',
    'Leave notes, build and play with your friends, live in the same space.',
  ],
] as const;

export function OnboardingScreen({ navigator }: ScreenProps) {
  const [index, setIndex] = useState(0);
  const width = useWindowSize().width - 48;
  return (
    <SignedOutLayout testID="onboarding_screen" index={index}>
      <View style={[styles.window, { width }]}>
        <HorizontalSwiper
          label="Introduction. Page with the left and right arrow keys."
          positions={PAGES.map((_, pageIndex) => -pageIndex * width)}
          positionIndex={index}
          width={width * PAGES.length}
          onIndexChanged={setIndex}
        >
          {() => (
            <View style={styles.pages}>
              {PAGES.map(([title, text]) => (
                <View key={title} style={[styles.page, { width }]}>
                  <Text compact bold size={32} lineHeight={36} color={Colors.White}>
                    {title}
                  </Text>
                  <Text compact size={17} lineHeight={24} color={Colors.White}>
                    {text}
                  </Text>
                </View>
              ))}
            </View>
          )}
        </HorizontalSwiper>
      </View>
      <View style={styles.dots}>
        {PAGES.map(([title], pageIndex) => (
          <View key={title} style={[styles.dot, pageIndex === index && styles.current]} />
        ))}
      </View>
      <PrimaryButton
        largeText
        text="GET STARTED"
        testID="get_started_button"
        onPress={() => navigator.replaceScreen({ name: AUTH_SCREENS.LANDING })}
      />
    </SignedOutLayout>
  );
}

const styles = StyleSheet.create({
  window: { overflow: 'hidden' },
  pages: { flexDirection: 'row' },
  page: { justifyContent: 'flex-end', gap: 8 },
  dots: { flexDirection: 'row', gap: 6, marginVertical: 6 },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: Colors.White, opacity: 0.4 },
  current: { width: 24, opacity: 1 },
});
