/*
 * Turns clicked links, system URLs and push notifications into navigation or link state. The
 * handlers are created once and read the current props through a ref, so the subscriptions outlast
 * re-renders. A path or a web page navigates at once, whereas a notification first puts its ID
 * into the state, which mounts a query for it. The result goes to `NotificationRedirectHandler`; a
 * failed request, or one that exceeds the time limit, goes to an alert that offers a retry. Both
 * outcomes clear the notification state and thereby unmount the query.
 */
import { type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import { settings } from '#/core/config/settings';
import { messageOf } from '#/core/messageOf';
import { logEventSafely } from '#/core/telemetry/logEventSafely';
import type { Analytics } from '#/core/types/Analytics';
import type { LinkedScreen } from '#/core/types/ScreenDescriptor';
import { isRefusal } from '#/data/client/useRepeatedRead';
import {
  NotificationsContainer,
  NotificationsSetReadContainer,
} from '#/data/notifications/notificationContainers';
import type { Notification } from '#/data/types';
import type { deepLinks } from '#/platform/deepLinks';
import type { OpenedLink } from '#/platform/deepLinks/types';
import { useLatest } from '#/platform/hooks/useLatest';
import { links } from '#/platform/links';
import { push } from '#/platform/push';
import type { OpenedNotification } from '#/platform/push/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { alertFailure } from '../overlays/alertFailure';
import { DeeplinkContext, initialLinkState, type LinkState } from './DeeplinkContext';
import { LoadingOverlay } from './LoadingOverlay';
import { NotificationRedirectHandler } from './NotificationRedirectHandler';
import { parseUrl } from './parseUrl';
import { readSystemUrl } from './readSystemUrl';

const log = new ChannelLogger('Links');

/** Limits how long a loading notification may cover the app. */
const NOTIFICATION_LOAD_MS = 10_000;

const SEPARATE_REQUEST = { queryDeduplication: false };
/**
 * One shared array, because the effect in `NotificationRedirectHandler` runs again for each new
 * array and would navigate a second time after a re-render.
 */
const NONE: Notification[] = [];

/**
 * Reports the failure from an effect on mount, since the render callback that discovers the error
 * must not set state itself.
 */
function FailedRedirect({ onFailed }: { onFailed(): void }) {
  const latest = useLatest(onFailed);
  useEffect(() => latest.current(), []);
  return null;
}

interface Props {
  analytics: Pick<Analytics, 'logEvent'>;
  /** Maps link names to screens. */
  screenMapper?: (screen: LinkedScreen) => LinkedScreen;
  navigateToScreen(screen: LinkedScreen | undefined): void;
  branchLibrary: Pick<typeof deepLinks, 'subscribe'>;
  children?: ReactNode;
}

/** URLs are external input: a malformed one is ignored. */
function guarded<Input>(handle: (input: Input) => void): (input: Input) => void {
  return (input) => {
    try {
      handle(input);
    } catch (error) {
      log.warn('Ignored a malformed link', error);
    }
  };
}

/**
 * `props` is a ref that is read when an event arrives, so handlers made on the first render still
 * call the latest callbacks.
 */
function createHandlers(props: { current: Props }, update: (changes: Partial<LinkState>) => void) {
  function navigate(screen: LinkedScreen): void {
    const { screenMapper, navigateToScreen } = props.current;
    // An error in the mapper or in navigation is caught here, so that the update below ends the
    // loading state in either case.
    try {
      navigateToScreen(screenMapper ? screenMapper(screen) : screen);
    } catch (error) {
      log.warn('Error deeplinking to screen: ', screen, messageOf(error));
    }
    update({ isLoading: false, resolving: false });
  }

  function onLink({ error, params }: OpenedLink): void {
    // Requires exactly `true`, so an opening that did not come from a clicked link changes
    // nothing.
    if (error || params?.['+clicked_branch_link'] !== true) return;
    const { analytics } = props.current;
    const { notificationID, $deeplink_path: path } = params;
    // A notification ID takes precedence over a path. Its screen is known only once the
    // notification has loaded, so nothing navigates yet.
    if (notificationID) {
      logEventSafely(analytics, 'open_deeplink', { notificationID });
      // `parseUrl` turns an ID made of digits, such as 42, into a number, hence the `String`.
      update({
        notificationID: [String(notificationID)],
        isNotification: true,
        resolving: false,
        isLoading: true,
      });
    } else if (typeof path === 'string' && path) {
      const { paths, query } = parseUrl(path);
      logEventSafely(analytics, 'open_deeplink', { url: path });
      // The name comes after the spread, so that the query cannot replace it:
      // `/app/PROFILE?name=OTHER` opens PROFILE. For the path `/`, which has no segments, the name
      // is empty.
      navigate({ ...query, name: paths.at(-1) ?? '' });
    } else update({ isLoading: false, resolving: false });
  }

  function onUrl(url: string): void {
    const parsed = readSystemUrl(url);
    // Web pages give an object with a `screen` key, which is undefined for an unknown page, and
    // then nothing happens. Other URLs set or clear `webViewUrl`.
    if (!('screen' in parsed)) update(parsed);
    else if (parsed.screen) navigate(parsed.screen);
  }

  function onNotification({ deepLink, tapped, foreground, finish }: OpenedNotification): void {
    // Comes before the checks and the parsing, so that neither an early return nor a malformed
    // link can skip it.
    if (!foreground) finish();
    // A notification that arrives in the background opens nothing until it is tapped; in the
    // foreground it opens even without a tap.
    if (!deepLink || !(tapped || foreground)) return;
    const { notificationID } = parseUrl(deepLink).query;
    // Takes the same route as a clicked link, and therefore sets the flag that `onLink` requires.
    if (notificationID) onLink({ params: { notificationID, '+clicked_branch_link': true } });
  }

  return { onLink: guarded(onLink), onUrl: guarded(onUrl), onNotification: guarded(onNotification) };
}

/** Opens the targets of links and notifications, and provides the link state. */
export function DeeplinkContextContainer(props: Props) {
  const { branchLibrary, navigateToScreen, children } = props;
  const [state, setState] = useState(initialLinkState);
  const latest = useLatest(props);
  // Merges into the previous state instead of the rendered one, because the handlers keep the
  // `update` of the first render.
  const update = (changes: Partial<LinkState>) => setState((previous) => ({ ...previous, ...changes }));
  const [handlers] = useState(() => createHandlers(latest, update));
  // The new empty array also changes the dependency of the timeout effect, whose cleanup then
  // cancels the running timer.
  const onRedirect = () => update({ isNotification: false, notificationID: [], isLoading: false });

  // A layout effect, so that a pending link opens before the popular feed is shown.
  useLayoutEffect(() => {
    const { onLink, onUrl, onNotification } = handlers;
    const service = { senderID: settings.pushSenderId, url: settings.pushEventsUrl };
    const subscriptions = [
      branchLibrary.subscribe(onLink),
      links.onUrl(onUrl),
      push.listen(service, onNotification),
    ];
    // Runs on unmount and before subscribing to another `branchLibrary`, so that no event is
    // handled twice.
    return () => {
      for (const unsubscribe of subscriptions) unsubscribe();
    };
  }, [branchLibrary, handlers]);

  const { isNotification, isLoading, notificationID } = state;
  // `onRedirect` clears the ID in the state, but this closure still holds the ID of its own
  // render, so RETRY can request it again. Putting it back also restarts the timeout.
  function onFailed(): void {
    onRedirect();
    alertFailure('The notification was not opened', () =>
      update({ notificationID, isNotification: true, isLoading: true }),
    );
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: the timeout restarts for each notification
  useEffect(() => {
    // The effect also runs on mount and after a redirect, when there is nothing to wait for.
    if (!isNotification) return;
    const timer = setTimeout(onFailed, NOTIFICATION_LOAD_MS);
    return () => clearTimeout(timer);
  }, [notificationID]);

  return (
    <DeeplinkContext value={state}>
      {children}
      {isNotification && (
        // Keyed, so that a second notification starts out loading instead of with an empty result.
        <NotificationsSetReadContainer key={notificationID.join()}>
          {({ setRead }) => (
            <NotificationsContainer
              variables={{ filters: { ids: [...notificationID] } }}
              // Otherwise another attempt would wait for the response to the first.
              context={SEPARATE_REQUEST}
            >
              {({ loading, error, notifications }) =>
                !loading &&
                (error && !isRefusal(error) ? (
                  <FailedRedirect onFailed={onFailed} />
                ) : (
                  <NotificationRedirectHandler
                    onRedirect={onRedirect}
                    navigateToScreen={navigateToScreen}
                    notifications={error ? NONE : notifications}
                    setNotificationsRead={setRead}
                  />
                ))
              }
            </NotificationsContainer>
          )}
        </NotificationsSetReadContainer>
      )}
      {isLoading && <LoadingOverlay />}
    </DeeplinkContext>
  );
}
