import { useContext, useMemo } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { withNavigationActions } from '#/app/actions/withNavigationActions';
import { resolveScreen, singleSpaceFeed } from '#/app/links/resolveScreen';
import { slideTransitions } from '#/app/navigation/slideTransitions';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { NotificationsSetReadContainer, useNotifications } from '#/data/notifications/notificationContainers';
import { FailedCaptureCleanup } from './FailedCaptureCleanup';
import type { NotificationActions } from './NotificationRow';
import { NotificationsController } from './NotificationsController';
import { NotificationsPresentational } from './NotificationsPresentational';

/** The list reports these failures in `error` and `pageError`. */
const reportedByList = () => {};

function NotificationsScreen({ navigator: { pushScreen } }: PropsOfScreen<'NOTIFICATIONS'>) {
  const go = useContext(PlenoroNavigatorContext);
  const analytics = useContext(AnalyticsContext);
  const { clearAllNotifications, verboseLogs, enableAnimatedScreens } = useContext(FlagsContext).settings;
  const { notifications, error, refetch, fetchMore, ...list } = useNotifications({
    fetchPolicy: 'cache-and-network',
  });
  // A failed reload keeps the notifications.
  const hasFailed = Boolean(error) && notifications.length === 0;
  const { left, right } = slideTransitions(enableAnimatedScreens);

  const actions = useMemo(
    (): NotificationActions => ({
      onPress(notification) {
        analytics.logEvent('notification_clicked', { topic: notification.topic });
        const screen = resolveScreen(notification);
        if (screen) pushScreen(screen);
      },
      goToUserProfile: ({ from }) => from && go.goToUserProfile(from.id, left),
      goToCapture: (spaceID) => pushScreen(singleSpaceFeed(spaceID)),
    }),
    [analytics, go, left, pushScreen],
  );
  const exit = () => {
    analytics.logEvent('exit_notification_page');
    go.goBack(right);
  };

  return (
    <NotificationsSetReadContainer>
      {({ setRead }) => (
        <NotificationsController
          notifications={notifications}
          clearAllNotifications={Boolean(clearAllNotifications)}
          setNotificationsRead={setRead}
        >
          {(shown) => (
            <>
              <FailedCaptureCleanup notifications={notifications} />
              <NotificationsPresentational
                {...list}
                notifications={shown}
                error={hasFailed ? (verboseLogs ? String(error) : 'Error getting notifications.') : null}
                refetch={() => refetch().catch(reportedByList)}
                fetchMore={() => fetchMore().catch(reportedByList)}
                actions={actions}
                exit={exit}
              />
            </>
          )}
        </NotificationsController>
      )}
    </NotificationsSetReadContainer>
  );
}

/** The signed-in user's notifications, grouped by day. */
export const NotificationsScreenComponent = withNavigationActions(NotificationsScreen);
