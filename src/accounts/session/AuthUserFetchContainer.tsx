import { type ReactNode, useContext, useState } from 'react';
import { AuthContext } from '#/app/contexts/AuthContext';
import { NetworkStateContext } from '#/app/contexts/NetworkStateContext';
import { COPIES } from '#/core/constants/COPIES';
import { ErrorScreen } from '#/ui/screens/ErrorScreen';
import { LoadingScreen } from '#/ui/screens/LoadingScreen';
import { useSession } from './SessionContext';

interface Props {
  enableOfflineMode: boolean;
  children?: ReactNode;
}

/** Shows an error screen to a signed-in user whose record could not be fetched. */
export function AuthUserFetchContainer({ enableOfflineMode, children }: Props) {
  const { isLoggedIn, fetchUserError, updateUser } = useContext(AuthContext);
  const { goOnline, goOffline } = useContext(NetworkStateContext);
  const session = useSession();
  const [isRetrying, setRetrying] = useState(false);
  if (!fetchUserError || isLoggedIn) return children;

  if (isRetrying) return <LoadingScreen />;

  const refetch = () => {
    setRetrying(true);
    updateUser().finally(() => setRetrying(false));
  };
  const retry = {
    id: 'retry_button',
    text: 'RETRY',
    onPress: () => (enableOfflineMode ? goOnline(refetch) : refetch()),
  };
  const continueOffline = {
    id: 'offline_mode_button',
    text: 'OFFLINE MODE',
    onPress() {
      goOffline();
      session.continueOffline();
    },
  };
  return (
    <ErrorScreen
      title="No Internet Connection"
      subTitle={enableOfflineMode ? COPIES.NO_INTERNET_TRY_OFFLINE_MESSAGE : COPIES.NO_INTERNET_MESSAGE}
      buttons={enableOfflineMode ? [retry, continueOffline] : [retry]}
    />
  );
}
