import { memo, useEffect, useMemo, useState } from 'react';
import { usePublishedSpaces } from '#/feeds/prompts/PublishedSpacesContainer';
import { LargeSpinner } from '#/feeds/sheetParts';
import { ProfileHeader, type ProfileViewProps } from './ProfileHeader';
import { ProfileList, type ProfileSection } from './ProfileList';
import { useFeedSource, useUserDraftSpaces } from './spaceSources';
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
  const source = useFeedSource('PUBLIC', published);
  const { drafts, isLoadingDrafts } = useUserDraftSpaces(showsOwn ? userID : undefined, skipUpdate);
  const numSpaces = published.totalCount;

  const sections = useMemo(
    (): ProfileSection[] => [
      {
        title: drafts.length > 0 ? { mainText: 'Drafts', pillText: drafts.length } : undefined,
        items: drafts,
      },
      {
        title: numSpaces > 0 ? { mainText: `${numSpaces} Published` } : undefined,
        items: source.spaces,
        hasCreateTile: showsOwn,
      },
    ],
    [drafts, numSpaces, source.spaces, showsOwn],
  );

  const header = (
    <ProfileHeader profile={profile} actions={actions}>
      {showsOwn && (
        <>
          <UserUploadSessions userID={userID} skipUpdate={skipUpdate} actions={actions} />
          {isLoadingDrafts && <LargeSpinner />}
        </>
      )}
    </ProfileHeader>
  );
  return (
    <ProfileList
      header={header}
      sections={sections}
      source={source}
      isMe={isMe}
      actions={actions}
      emptyText={isMe ? undefined : 'No spaces yet.'}
    />
  );
});
