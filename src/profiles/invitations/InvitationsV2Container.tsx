import { useContext } from 'react';
import { composeTextMessage } from '#/app/links/inviteByTextMessage';
import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { useShareToApp } from '#/feeds/share/ShareToAppController';
import type { Contact } from '#/platform/contacts/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { useStableCallback } from '#/ui/useStableCallback';
import { ContactsController } from './ContactsController';
import { getPhoneNumber } from './contactList';
import { InviteFriendsV2Presentational } from './InviteFriendsV2Presentational';
import { useReferralLink } from './useReferralLink';

const log = new ChannelLogger('Invitations');

/** Passes the referral link on through the share sheet, other apps or a text message to a contact. */
export function InvitationsV2Container({ goBack }: { goBack(): void }) {
  const analytics = useContext(AnalyticsContext);
  const { deepLink, fullShareMessage, error, openShareNative } = useReferralLink();
  const apps = useShareToApp({ analytics, eventName: ANALYTICS_EVENTS.SHARE_REFERRAL_LINK });
  const openSMSApp = useStableCallback((contact: Contact) => {
    analytics.logEvent(ANALYTICS_EVENTS.INVITE_CONTACT);
    const number = getPhoneNumber(contact);
    if (number) composeTextMessage(fullShareMessage, number);
  });
  return (
    <ContactsController>
      {(state) => (
        <InviteFriendsV2Presentational
          {...state}
          error={state.error ?? error ?? apps.error ?? null}
          getAllContacts={() => {
            analytics.logEvent(ANALYTICS_EVENTS.FIND_CONTACTS);
            state.getAllContacts();
          }}
          deepLink={deepLink}
          apps={apps}
          shareToApp={(app) =>
            apps
              .shareToApp(app, deepLink, fullShareMessage)
              .catch((failure) => log.warn(`Failed to open ${app}`, failure))
          }
          openShareNative={openShareNative}
          openSMSApp={openSMSApp}
          goBack={goBack}
        />
      )}
    </ContactsController>
  );
}
