import { useMemo } from 'react';
import { Pressable, ScrollView, StyleSheet } from 'react-native';
import { PRESS_ON_SPACE } from '#/ui/accessibilityProps';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';
import type { ProfileTabData } from './MultiTabProfileController';
import type { ProfileViewProps } from './ProfileHeader';
import { ProfileList } from './ProfileList';
import { PROFILE_TABS, type ProfileTab } from './profileTabs';

/** The drafts tab has the create tile instead. */
const EMPTY_TEXTS: Partial<Record<ProfileTab, string>> = {
  PUBLIC: 'No public spaces yet.',
  PERSONAL: 'No personal spaces yet.',
  PENDING: 'No captures are waiting.',
};

function MultiTabProfileHeader({ tab, setTab }: Pick<ProfileTabData, 'tab' | 'setTab'>) {
  return (
    <ScrollView
      horizontal
      role="tablist"
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={styles.tabs}
    >
      {PROFILE_TABS.map((each) => (
        <Pressable
          key={each}
          testID={`profile_tab_${each}`}
          role="tab"
          {...PRESS_ON_SPACE}
          aria-selected={each === tab}
          onPress={() => setTab(each)}
          style={[styles.tab, each === tab && styles.selected]}
        >
          <Text bold size={13} lineHeight={18} color={each === tab ? Colors.Black : Colors.Grey}>
            {each}
          </Text>
        </Pressable>
      ))}
    </ScrollView>
  );
}

/** The profile with one list per tab. Other users' profiles have only the public one. */
export function MultiTabProfilePresentational(props: ProfileViewProps & ProfileTabData) {
  const { profile, actions, tab, setTab, offset, setOffset, ...source } = props;
  const sections = useMemo(
    () => [{ items: source.spaces, hasCreateTile: tab === 'DRAFT' }],
    [source.spaces, tab],
  );
  // Saving the offset re-renders the screen during a scroll.
  const tabs = useMemo(
    () => profile.isMe && <MultiTabProfileHeader tab={tab} setTab={setTab} />,
    [profile.isMe, tab, setTab],
  );
  return (
    <ProfileList
      profile={profile}
      sections={sections}
      source={source}
      actions={actions}
      emptyText={EMPTY_TEXTS[tab]}
      offset={offset}
      setOffset={setOffset}
    >
      {tabs}
    </ProfileList>
  );
}

const styles = StyleSheet.create({
  tabs: { gap: 24, paddingHorizontal: 24, paddingBottom: 24 },
  tab: { paddingTop: 16, paddingBottom: 8, borderBottomWidth: 2, borderBottomColor: 'transparent' },
  selected: { borderBottomColor: Colors.Pink },
});
