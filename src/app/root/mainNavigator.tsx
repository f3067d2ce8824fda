import { StyleSheet, View } from 'react-native';
import { SpaceLogScreenComponent } from '#/capture/SpaceLogScreenComponent';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';
import { popularFeed } from '../links/popularFeed';
import { NavigatorBuilder, type ScreenComponent } from '../navigation/NavigatorBuilder';
import { FlagsScreenComponent } from '../screens/FlagsScreenComponent';
import type { ScreenDescriptor } from '../types/ScreenDescriptor';
import { GenericWebViewScreenComponent } from '../webview/GenericWebViewScreenComponent';
import { PlaceholderScreen } from './PlaceholderScreen';
import { SessionPlaceholder } from './SessionPlaceholder';

/** Only seen when every other screen has been taken away. */
function LandingScreen({ text }: { text: string }) {
  return (
    <View style={styles.landing}>
      <Text>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({ landing: { flex: 1, backgroundColor: Colors.White } });

const closed = { commentsOpen: false, shareOpen: false, mapExpanded: false };
const ofSpace = { spaceID: '', passedInSpace: undefined, publishFlow: false };

/** Every screen of people who are signed in, with the props that it takes. Whoever opens one gives all of them. */
const SCREENS: readonly [sample: ScreenDescriptor, component: ScreenComponent][] = [
  [{ name: 'LANDING', text: '' }, LandingScreen],

  [popularFeed, PlaceholderScreen],
  [
    {
      name: 'USER_SPACE_FEED',
      selectedSpaceID: undefined,
      ...closed,
      userID: '',
      privacy: 'PUBLIC',
      query: undefined,
    },
    PlaceholderScreen,
  ],
  [{ name: 'SINGLETON_SPACE_FEED', selectedSpaceID: '', ...closed }, PlaceholderScreen],
  [{ name: 'LOCATION_SPACE_FEED', placeID: '', selectedSpaceID: '', ...closed }, PlaceholderScreen],
  [{ name: 'HASHTAG_SPACE_FEED', hashTag: '', selectedSpaceID: '', ...closed }, PlaceholderScreen],
  [{ name: 'REMIX_SPACE_FEED', remixParentID: '', selectedSpaceID: '', ...closed }, PlaceholderScreen],
  [{ name: 'SEARCH', searchType: 'LOCATION', searchText: '' }, PlaceholderScreen],

  [{ name: 'SPACE_LOG' }, SpaceLogScreenComponent],
  [{ name: 'NAME_SPACE', sessionID: '', stopScanningReason: undefined }, PlaceholderScreen],
  [{ name: 'SELECT_POI', sessionID: '', stopScanningReason: undefined }, PlaceholderScreen],
  [{ name: 'SPACE_UPLOAD', sessionIdentifier: '' }, PlaceholderScreen],
  [{ name: 'SPACE_UPLOAD_PROGRESS', sessionIdentifier: '' }, PlaceholderScreen],
  [
    { name: 'SPACE_PROCESSING', spaceName: '', coordinates: { latitude: 0, longitude: 0 } },
    PlaceholderScreen,
  ],
  [{ name: 'UPDATE_SPACE_NAME', spaceID: '' }, PlaceholderScreen],
  [{ name: 'UPDATE_SPACE_POI', ...ofSpace }, PlaceholderScreen],
  [{ name: 'SPACE_EDIT', ...ofSpace }, PlaceholderScreen],
  [{ name: 'SPACE_PUBLISH', ...ofSpace }, PlaceholderScreen],
  [{ name: 'REMIX_COLLECTION', remixParentID: undefined }, PlaceholderScreen],
  [{ name: 'TRAILER_PROCESSING', spaceID: undefined }, PlaceholderScreen],
  [{ name: 'REMIX_TRAILER_PROCESSING', spaceID: undefined }, PlaceholderScreen],

  [
    {
      name: 'PROFILE',
      userID: '',
      skipUpdate: false,
      offsetPublic: 0,
      offsetPersonal: 0,
      offsetDraft: 0,
      offsetPending: 0,
      tab: 'PUBLIC',
    },
    PlaceholderScreen,
  ],
  [{ name: 'EDIT_PROFILE' }, PlaceholderScreen],
  [{ name: 'FOLLOWER_SCREEN', onFollowers: true, user: undefined }, PlaceholderScreen],
  [{ name: 'REFERRAL_INVITATIONS' }, PlaceholderScreen],
  [{ name: 'NOTIFICATIONS' }, PlaceholderScreen],
  [{ name: 'SETTINGS' }, SessionPlaceholder],
  [{ name: 'DELETE_ACCOUNT' }, PlaceholderScreen],

  [
    {
      name: 'REMOTE_PLAY',
      layerName: undefined,
      space: undefined,
      commentsOpen: false,
      shareOpen: false,
      externalUrl: '',
      editMode: false,
      passedInSpace: undefined,
      publishFlow: false,
    },
    PlaceholderScreen,
  ],
  [{ name: 'AR_PLAY', layerName: '', anchor: '', spaceID: '' }, PlaceholderScreen],

  [{ name: 'GENERIC_WEB_VIEW', testID: '', analyticsID: '', url: '' }, GenericWebViewScreenComponent],
  [{ name: 'FLAGS' }, FlagsScreenComponent],
];

const builder = new NavigatorBuilder();
for (const [sample, component] of SCREENS) builder.setComponent(sample, component);

/** The stack of people who are signed in. */
export const MainNavigator = builder.build({
  initialScreen: popularFeed,
  defaultScreen: { name: 'LANDING', text: 'default' },
});
