import type { ComponentType } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { popularFeed } from '#/app/links/popularFeed';
import { NavigatorBuilder } from '#/app/navigation/NavigatorBuilder';
import { GenericWebViewScreenComponent } from '#/app/webview/GenericWebViewScreenComponent';
import type { PropsOfScreen } from '#/core/types/Navigator';
import type { ScreenName } from '#/core/types/ScreenDescriptor';
import { SpaceFeedScreenComponent } from '#/feeds/screens/SpaceFeedScreenComponent';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';
import { loadLater } from '#/ui/loadLater';
import { Delayed } from '#/ui/screens/Delayed';
import { PROFILE_SCREENS } from './profileScreens';
import { UPLOAD_SCREENS } from './uploadScreens';

/** Shown only when every other screen has been popped. */
function LandingScreen({ text }: { text?: string }) {
  return (
    <View style={styles.landing}>
      <Text color={Colors.Black}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  landing: { flex: 1, backgroundColor: Colors.White },
  dark: { flex: 1, justifyContent: 'center', backgroundColor: Colors.BlackTrue },
});

/** For a dark screen that opens over another one: a light placeholder would flash between them. */
const DARK = {
  loading: () => (
    <View style={styles.dark}>
      <Delayed>
        <ActivityIndicator aria-label="Loading" size="large" color={Colors.White} />
      </Delayed>
    </View>
  ),
};

const singleListFeeds = () => import('#/feeds/screens/singleListScreens');

/** Every screen of a signed-in user. A component whose props differ from its `ScreenParams` does not compile. */
export const SCREENS: { [Name in ScreenName]?: ComponentType<PropsOfScreen<Name>> } = {
  LANDING: LandingScreen,

  SPACE_FEED: SpaceFeedScreenComponent,
  USER_SPACE_FEED: loadLater(async () => (await singleListFeeds()).UserSpaceFeedScreenComponent, DARK),
  SINGLETON_SPACE_FEED: loadLater(
    async () => (await singleListFeeds()).SingletonSpaceFeedScreenComponent,
    DARK,
  ),
  LOCATION_SPACE_FEED: loadLater(
    async () => (await singleListFeeds()).LocationBasedSpaceFeedScreenComponent,
    DARK,
  ),
  HASHTAG_SPACE_FEED: loadLater(
    async () => (await singleListFeeds()).HashTagBasedSpaceFeedScreenComponent,
    DARK,
  ),
  REMIX_SPACE_FEED: loadLater(async () => (await singleListFeeds()).RemixSpaceFeedScreenComponent, DARK),

  SEARCH: loadLater(async () => (await import('#/feeds/search/SearchScreenComponent')).SearchScreenComponent),

  ...UPLOAD_SCREENS,

  ...PROFILE_SCREENS,

  REMOTE_PLAY: loadLater(
    async () => (await import('#/players/remote/RemotePlayScreenComponent')).RemotePlayScreenComponent,
    DARK,
  ),
  AR_PLAY: loadLater(async () => (await import('./arPlayScreen')).ARPlayScreenComponent, DARK),

  GENERIC_WEB_VIEW: GenericWebViewScreenComponent,
  FLAGS: loadLater(async () => (await import('#/app/screens/FlagsScreenComponent')).FlagsScreenComponent),
};

const builder = new NavigatorBuilder();
for (const [name, component] of Object.entries(SCREENS)) builder.setComponent({ name }, component);

/** The navigation stack for signed-in users. */
export const MainNavigator = builder.build({
  initialScreen: popularFeed,
  defaultScreen: { name: 'LANDING', text: 'default' },
});
