import { useContext } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { withNavigationActions } from '#/app/actions/withNavigationActions';
import { slideTransitions } from '#/app/navigation/slideTransitions';
import { alertFailure } from '#/app/overlays/alertFailure';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { messageOf } from '#/core/messageOf';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import type { PropsOfScreen } from '#/core/types/Navigator';
import {
  RegistrationCodeShareContainer,
  RegistrationCodesRequestMoreContainer,
  useRegistrationCodes,
} from '#/data/registrationCodes/registrationCodeContainers';
import { ChannelLogger } from '#/runtime/logging/log';
import { InvitationsScreenPresentational } from './InvitationsScreenPresentational';
import { InvitationsV2Container } from './InvitationsV2Container';
import { shareCode } from './shareCode';

const log = new ChannelLogger('Invitations');

function InvitationsScreenContainer(props: { goBack(): void; goToUserProfile(id: string): void }) {
  const analytics = useContext(AnalyticsContext);
  const codes = useRegistrationCodes({});
  return (
    <RegistrationCodeShareContainer>
      {({ shareCode: onShareCode }) => (
        <RegistrationCodesRequestMoreContainer>
          {({ requestMoreCodes }) => (
            <InvitationsScreenPresentational
              {...props}
              {...codes}
              shareCode={(code) =>
                shareCode(code, { onShareCode, analytics }).catch((error) =>
                  log.warn('Failed to share a code', messageOf(error)),
                )
              }
              requestMoreCodes={() => requestMoreCodes().catch(() => alertFailure('No codes were requested'))}
            />
          )}
        </RegistrationCodesRequestMoreContainer>
      )}
    </RegistrationCodeShareContainer>
  );
}

function InvitationsScreen(_: PropsOfScreen<'REFERRAL_INVITATIONS'>) {
  const go = useContext(PlenoroNavigatorContext);
  const { enableInviteFriendsV2, enableAnimatedScreens } = useContext(FlagsContext).settings;
  const { left, right } = slideTransitions(enableAnimatedScreens);
  const goBack = () => go.goBack(right);
  return enableInviteFriendsV2 ? (
    <InvitationsV2Container goBack={goBack} />
  ) : (
    <InvitationsScreenContainer goBack={goBack} goToUserProfile={(id) => go.goToUserProfile(id, left)} />
  );
}

/** Invites friends, with access codes or with a referral link. */
export const InvitationsScreenComponent = withNavigationActions(InvitationsScreen);
