/*
 * Wraps a screen in the provider of the navigation actions, so that components below it can read
 * them from context.
 */
import type { ComponentType } from 'react';
import { PlenoroNavigatorContextContainer } from '#/app/actions/PlenoroNavigatorContext';
import type { ScreenProps } from '#/core/types/Navigator';

/** Mounts the named navigation actions around a screen. */
export function withNavigationActions<Props extends ScreenProps>(Screen: ComponentType<Props>) {
  // Call the wrapper outside rendering: a new call returns a new component type, which React would
  // mount afresh.
  return function WithNavigationActions(props: Props) {
    return (
      <PlenoroNavigatorContextContainer navigator={props.navigator}>
        <Screen {...props} />
      </PlenoroNavigatorContextContainer>
    );
  };
}
