import { useContext } from 'react';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { useCreateSubscription, useDeleteSubscription } from '#/data/follows/followContainers';
import type { User } from '#/data/types';
import { haptics } from '#/platform/haptics';
import { ChannelLogger } from '#/runtime/logging/log';
import { useStableCallback } from '#/ui/useStableCallback';

const log = new ChannelLogger('Follow');

/** Returns a stable function that follows or unfollows a user at once. `onPage` goes into its analytics event. */
export function useToggleFollow(onPage: string): (user: User) => void {
  const viewer = useContext(LoggedInContext);
  const analytics = useContext(AnalyticsContext);
  const { createSubscriptionWithUser } = useCreateSubscription();
  const { deleteSubscriptionWithUser } = useDeleteSubscription();
  return useStableCallback((user) => {
    const [event, send] = user.mySubscriptionID
      ? ['unsubscribe_user', deleteSubscriptionWithUser]
      : ['subscribe_user', createSubscriptionWithUser];
    analytics.logEvent(event, { id: user.id, onPage });
    // The data layer rolls back a rejected change.
    send(user, viewer).catch((error) => log.info(`${event} was refused`, error));
    haptics.impact('medium');
  });
}
