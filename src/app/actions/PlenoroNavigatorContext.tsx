import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { ARContext } from '#/app/contexts/ARContext';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { Navigator } from '#/core/types/Navigator';
import { useStableCallback } from '#/ui/useStableCallback';
import { createNavigationActions, type NavigationActions } from './createNavigationActions';

function throwMissingProvider(): never {
  throw new Error(
    'No Provider found. Did you add the ContextContainer to your Screen? Note it currently needs to be added to each ScreenComponent, it does not exist at the top level -- we should fix that.',
  );
}

const names = Object.keys(
  createNavigationActions({} as Navigator, {
    userID: '',
    enableAnimatedScreens: false,
    isCapturing: () => false,
  }),
);

export const PlenoroNavigatorContext = createContext(
  Object.fromEntries(names.map((name) => [name, throwMissingProvider])) as unknown as NavigationActions,
);

interface Props {
  /** The navigator of the screen that mounts it. */
  navigator: Navigator;
  children?: ReactNode;
}

/** Provides the named navigation actions. Their identity is stable while their dependencies are. */
export function PlenoroNavigatorContextContainer({ navigator, children }: Props) {
  const { id: userID } = useContext(LoggedInContext);
  const { enableAnimatedScreens } = useContext(FlagsContext).settings;
  const { sessionState } = useContext(ARContext);
  // The state changes often while AR runs, and the actions read it only when they are called.
  const isCapturing = useStableCallback(() => sessionState !== null);

  const actions = useMemo(
    () => createNavigationActions(navigator, { userID, enableAnimatedScreens, isCapturing }),
    [navigator, userID, enableAnimatedScreens, isCapturing],
  );
  return <PlenoroNavigatorContext value={actions}>{children}</PlenoroNavigatorContext>;
}
