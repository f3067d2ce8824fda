import { memo, useEffect, useMemo, useState } from 'react';
import { usePublishedSpaces } from '#/feeds/prompts/PublishedSpacesContainer';
import { LargeSpinner } from '#/feeds/sheetParts';
import type { ProfileViewProps } from './ProfileHeader';
import { ProfileList, type ProfileSection } from './ProfileList';
import { useFeedSource, useIsOffline, useUserDraftSpaces } from './spaceSources';
import { UserUploadSessions } from './UserUploadSessions';

/** False for the first frame, which then has less to render. */
function useIsMounted(): boolean {
  const [isMounted, setMounted] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setMounted(true), 0);
    return () => clearTimeout(timer);
  }, []);
  return isMounted;
}

/** The profile as one list: local captures and drafts for its owner, then the published spaces. */
export const ProfilePresentational = memo(function ProfilePresentational({
  profile,
  actions,
  skipUpdate,
}: ProfileViewProps & { skipUpdate: boolean }) {
  const { userID, isMe } = profile;
  const showsOwn = useIsMounted() && isMe;
  const published = usePublishedSpaces(userID);
  const { drafts, draftCount, isFirstLoad } = useUserDraftSpaces(showsOwn ? userID : undefined, skipUpdate);
  const isOffline = useIsOffline();
  const hasMoreDrafts = Boolean(drafts.fetchMore) && !isOffline;
  const publishedSource = useFeedSource('PUBLIC', published);
  const numSpaces = published.totalCount;

  const sections = useMemo(() => {
    const draftSection: ProfileSection = {
      title: draftCount > 0 ? { mainText: 'Drafts', pillText: draftCount } : undefined,
      items: drafts.spaces,
    };
    const publishedSection: ProfileSection = {
      title: numSpaces > 0 ? { mainText: `${numSpaces} Published` } : undefined,
      items: publishedSource.spaces,
      hasCreateTile: showsOwn,
    };
    // Only the last section of the list can grow.
    return hasMoreDrafts ? [draftSection] : [draftSection, publishedSection];
  }, [drafts.spaces, draftCount, hasMoreDrafts, numSpaces, publishedSource.spaces, showsOwn]);

  return (
    <ProfileList
      profile={profile}
      sections={sections}
      source={hasMoreDrafts ? drafts : publishedSource}
      actions={actions}
      emptyText={isMe ? undefined : 'No spaces yet.'}
    >
      {showsOwn && (
        <>
          <UserUploadSessions userID={userID} skipUpdate={skipUpdate} actions={actions} />
          {isFirstLoad && <LargeSpinner />}
        </>
      )}
    </ProfileList>
  );
});
