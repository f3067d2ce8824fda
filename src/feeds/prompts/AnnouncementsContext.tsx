import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { settings } from '#/core/config/settings';
import { OFFLINE_USER_ID } from '#/core/constants/accountConstants';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { useGraphQLClient } from '#/data/client/GraphQLClientContext';
import { Users } from '#/data/documents/users';
import { nodesOf } from '#/data/lists/connections';
import { useUserUpdate } from '#/data/users/userContainers';
import {
  type Announcement,
  isAfter,
  type SeenAnnouncements,
  useSeenAnnouncements,
} from './useSeenAnnouncements';

export const AnnouncementsContext = createContext<SeenAnnouncements>({
  unseenAnnouncements: [],
  markSeen: () => {},
});

const stringOf = (value: unknown) => (typeof value === 'string' ? value : undefined);

/** Reads the flag's JSON, `{"value": [...]}`. Throws if it is malformed. */
function parseAnnouncements(json: string): Announcement[] {
  const list: unknown = json ? JSON.parse(json)?.value : [];
  if (!Array.isArray(list)) return [];
  return list
    .filter((entry) => typeof entry === 'object' && entry !== null)
    .map(({ id, date, title, content, url }) => ({
      id,
      date: stringOf(date) ?? '',
      title: stringOf(title),
      content: stringOf(content),
      // A path names a page of the service, which the web app's own host may lack.
      url: stringOf(url)?.replace(/^\//, `${settings.service}/`),
    }));
}

/** Publishes the announcements of the remote flag that the signed-in user has not seen. */
export function AnnouncementsContextContainer({ children }: { children?: ReactNode }) {
  const { announcementModalList, enableAnnouncementModals } = useContext(FlagsContext).settings;
  const { id, announcementAcknowledgedDate } = useContext(LoggedInContext);
  const client = useGraphQLClient();
  const { userUpdate } = useUserUpdate();
  const [allAnnouncements, setAll] = useState<Announcement[]>([]);
  useEffect(() => {
    try {
      setAll(parseAnnouncements(announcementModalList));
    } catch {
      console.warn(`Invalid value for announcementModalList: ${announcementModalList}`);
    }
  }, [announcementModalList]);

  const value = useSeenAnnouncements({
    // Nobody knows what the offline user has seen.
    disabled: !enableAnnouncementModals || id === OFFLINE_USER_ID,
    allAnnouncements,
    async updateUser(input) {
      const variables = { filters: { ids: [id] } };
      const { data } = await client.query({ query: Users, variables, fetchPolicy: 'network-only' });
      const [stored] = nodesOf(data?.getUsers);
      // Another device may have acknowledged a later announcement, which would appear again.
      if (isAfter(input.announcementAcknowledgedDate, stored?.announcementAcknowledgedDate))
        await userUpdate(input);
    },
    lastAcknowledgedDate: announcementAcknowledgedDate,
  });
  return <AnnouncementsContext value={value}>{children}</AnnouncementsContext>;
}
