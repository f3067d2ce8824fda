import { useContext, useMemo } from 'react';
import { Animated, Pressable, StyleSheet, View } from 'react-native';
import { ScreenContext } from '#/app/navigation/ScreenContext';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { User } from '#/data/types';
import { UserRow } from '#/feeds/search/UserRow';
import { LargeSpinner } from '#/feeds/sheetParts';
import { PRESS_ON_SPACE } from '#/ui/accessibilityProps';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { ExitButton } from '#/ui/appKit/ExitButton';
import { SafeAreaView } from '#/ui/appKit/SafeAreaView';
import { Squircle } from '#/ui/appKit/Squircle';
import { Text } from '#/ui/appKit/Text';
import { EmptyRow, ErrorRow } from '#/ui/listRows';
import { ResumedList } from '#/ui/ResumedList';
import { GradientBackground } from '../GradientBackground';

interface PlaceholderProps {
  loading: boolean;
  error: Error | undefined;
  retry(): void;
  goBack(): void;
}

/** Takes the place of the card while there is nothing to show on it. */
export function FollowerPlaceholder({ loading, error, retry, goBack }: PlaceholderProps) {
  const { verboseLogs } = useContext(FlagsContext).settings;
  return (
    <View style={styles.placeholder}>
      <GradientBackground />
      {loading ? (
        <LargeSpinner />
      ) : (
        <>
          <Text size={14} lineHeight={20} color={Colors.White} textAlign="center">
            {verboseLogs && error ? String(error) : 'An error occured when fetching user info'}
          </Text>
          <ErrorRow dark text="" onRetry={retry} />
        </>
      )}
      <ExitButton onPress={goBack} />
    </View>
  );
}

/** The card slides up, and the background fades in at the very end. Undefined without animated screens. */
function useSlideUpAnimation() {
  const { enableAnimatedScreens } = useContext(FlagsContext).settings;
  const { animatedValue } = useContext(ScreenContext);
  const { height } = useContext(DimensionsContext);
  return useMemo(() => {
    if (!enableAnimatedScreens || !animatedValue) return undefined;
    const translateY = animatedValue.interpolate({ inputRange: [0, 1], outputRange: [height, 0] });
    const opacity = animatedValue.interpolate({ inputRange: [0, 0.9, 1], outputRange: [0, 0, 1] });
    return { card: { transform: [{ translateY }] }, background: { opacity } };
  }, [enableAnimatedScreens, animatedValue, height]);
}

function Tab({
  text,
  isSelected,
  onPress,
  testID,
}: {
  text: string;
  isSelected: boolean;
  onPress(): void;
  testID: string;
}) {
  return (
    <Pressable
      role="tab"
      {...PRESS_ON_SPACE}
      aria-selected={isSelected}
      onPress={onPress}
      style={[styles.tab, isSelected && styles.selected]}
    >
      <Text
        compact
        testID={testID}
        bold
        size={16}
        lineHeight={22}
        color={isSelected ? Colors.Purple : Colors.Grey}
      >
        {text}
      </Text>
    </Pressable>
  );
}

interface Props {
  myUserID: string;
  totalFollowers: number;
  totalFollowing: number;
  users: User[];
  loading: boolean;
  fetchMore(): void;
  fetching: boolean;
  hasNextPage: boolean;
  pageError: Error | undefined;
  onFollowersTab: boolean;
  onChangeTab(onFollowers: boolean): void;
  goBack(): void;
  goToUserProfile(user: User): void;
  toggleSubscribe(user: User): void;
}

export function FollowerScreenPresentational(props: Props) {
  const { totalFollowers, totalFollowing, onFollowersTab, onChangeTab, fetchMore } = props;
  const { safeAreaBottomInset } = useContext(DimensionsContext);
  const animation = useSlideUpAnimation();
  const isEmpty = (onFollowersTab ? totalFollowers : totalFollowing) === 0;
  const footer = props.pageError ? (
    <ErrorRow onRetry={fetchMore} />
  ) : (
    <View style={styles.footer}>{props.fetching && <LargeSpinner />}</View>
  );
  return (
    <View style={styles.fill}>
      <GradientBackground testID={animation && 'animated-background'} style={animation?.background} />
      <SafeAreaView forceInset={{ top: 'always' }} style={styles.fill}>
        <Animated.View testID={animation && 'slide-up-animation'} style={[styles.fill, animation?.card]}>
          <Squircle topLarge style={styles.card}>
            <View role="tablist" style={styles.tabs}>
              <Tab
                testID="followers_tab_title"
                text={`${totalFollowers} ${totalFollowers === 1 ? 'Follower' : 'Followers'}`}
                isSelected={onFollowersTab}
                onPress={() => onChangeTab(true)}
              />
              <Tab
                testID="following_tab_title"
                text={`${totalFollowing} Following`}
                isSelected={!onFollowersTab}
                onPress={() => onChangeTab(false)}
              />
            </View>
            <ResumedList
              key={String(onFollowersTab)}
              name={String(onFollowersTab)}
              testID="follower_list"
              data={props.users}
              keyExtractor={({ id }) => id}
              renderItem={({ item, index }) => (
                <UserRow
                  user={item}
                  testID={`follow_raw_${index}`}
                  buttonTestID={`toggle_subscribe_button_${index}`}
                  onPress={props.goToUserProfile}
                  onToggleFollow={item.id === props.myUserID ? undefined : props.toggleSubscribe}
                />
              )}
              initialNumToRender={12}
              fetchMore={props.loading || props.fetching || props.pageError ? undefined : fetchMore}
              onEndReachedThreshold={0.3}
              decelerationRate="fast"
              overScrollMode="always"
              contentContainerStyle={{ paddingTop: 12, paddingBottom: safeAreaBottomInset + 48 + 24 }}
              ListEmptyComponent={
                isEmpty ? (
                  <EmptyRow text={onFollowersTab ? 'No followers yet.' : 'Not following anyone yet.'} />
                ) : props.loading ? (
                  <LargeSpinner />
                ) : undefined
              }
              ListFooterComponent={props.hasNextPage ? footer : undefined}
            />
          </Squircle>
          <ExitButton onPress={props.goBack} />
        </Animated.View>
      </SafeAreaView>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  placeholder: { flex: 1, justifyContent: 'center', padding: 24 },
  card: { flex: 1, backgroundColor: Colors.White },
  tabs: { flexDirection: 'row' },
  tab: {
    flex: 1,
    height: 72,
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomWidth: 2,
    borderBottomColor: Colors.GreyLight2,
  },
  selected: { borderBottomColor: Colors.BrightPurple },
  footer: { height: 72, justifyContent: 'center' },
});
