/*
 * Offers the owner of a space a menu to delete it or edit its info, built from platform alerts.
 * The caller draws the trigger through a render prop and receives `show`; the delete mutation is
 * passed along through the menu and the confirmation. The space is deleted on the service first,
 * and then the matching local upload session, if there is one.
 */
import { type ReactNode, useContext } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { UploadActionsContext } from '#/app/contexts/UploadManagerContext';
import { alertFailure } from '#/app/overlays/alertFailure';
import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import { messageOf } from '#/core/messageOf';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { isDraft } from '#/data/spaces/privacySettings';
import { SpaceDeleteContainer } from '#/data/spaces/spaceMutations';
import type { SpaceBase } from '#/data/types';
import { alerts } from '#/platform/alerts';
import type { AlertButton } from '#/platform/alerts/types';
import { GlobalLogger } from '#/runtime/logging/GlobalLogger';
import { ChannelLogger } from '#/runtime/logging/log';
import { useTransitions } from '../useTransitions';

const log = new ChannelLogger('SpaceOptions');

/** @public */
export const ACTION_INDEXES = { CANCEL: 0, DELETE_SPACE: 1, EDIT_SPACE: 2 } as const;

const CANCEL: AlertButton = { text: 'Cancel', style: 'cancel' };

interface Props {
  space: SpaceBase;
  hideEditInfo?: boolean;
  children(sheet: { show(): void }): ReactNode;
}

/** The options of a space: delete and edit. Renders nothing for another user's space. */
export function SpaceActionSheet(props: Props) {
  // Both IDs go through `String`, so a number and its text form match. The check sits outside the
  // container, so the delete mutation is not set up for another user's space.
  const { id } = useContext(LoggedInContext);
  return String(props.space.creator.id) === String(id) && <SpaceActionSheetContainer {...props} />;
}

function SpaceActionSheetContainer({ space, hideEditInfo = false, children }: Props) {
  const { findIdentifierForSessionID, deleteSession } = useContext(UploadActionsContext);
  const { goToEditSpace } = useContext(PlenoroNavigatorContext);
  const analytics = useContext(AnalyticsContext);
  const { forward } = useTransitions();

  async function deleteSpace(spaceDelete: () => Promise<void>) {
    const state = isDraft(space.privacy) ? 'after_publish' : 'before_publish';
    // Logged before the request, so the event also covers confirmed deletions that fail.
    analytics.logEvent(ANALYTICS_EVENTS.DELETE_SESSION, { state, id: space.id });
    try {
      await spaceDelete();
    } catch (error) {
      log.warn('Failed to delete a space', messageOf(error));
      alertFailure('The space was not deleted');
      // Stopping here keeps the local capture while its space still exists on the service.
      return;
    }
    const identifier = findIdentifierForSessionID(space.sessionID);
    if (identifier) {
      // Not awaited: the space is already gone, so a failure here is logged without an alert.
      deleteSession(identifier).catch(() =>
        GlobalLogger.addLog([`deleteSession #${identifier} from uploadContext failed`]),
      );
    }
  }

  function show(spaceDelete: () => Promise<void>) {
    // Delete in the menu opens this second alert, and the request starts from its button.
    const confirmDeletion = () =>
      alerts.show('Delete Confirmation', 'Are you sure you want to delete?', [
        CANCEL,
        { text: 'Delete', style: 'destructive', onPress: () => deleteSpace(spaceDelete) },
      ]);
    // The order must agree with `ACTION_INDEXES`: hiding the edit option cuts the list at index 2,
    // which leaves Cancel and Delete.
    const options: AlertButton[] = [
      CANCEL,
      { text: 'Delete', style: 'destructive', onPress: confirmDeletion },
      { text: 'Edit Info', onPress: () => goToEditSpace(space.id, false, false, forward) },
    ];
    alerts.show('Options', undefined, hideEditInfo ? options.slice(0, ACTION_INDEXES.EDIT_SPACE) : options);
  }

  return (
    <SpaceDeleteContainer space={space}>
      {({ spaceDelete }) => children({ show: () => show(spaceDelete) })}
    </SpaceDeleteContainer>
  );
}
