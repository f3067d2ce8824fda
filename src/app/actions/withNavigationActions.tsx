import type { ComponentType } from 'react';
import type { ScreenProps } from '#/core/types/Navigator';
import { PlenoroNavigatorContextContainer } from './PlenoroNavigatorContext';

/** Mounts the named navigation actions around a screen. */
export function withNavigationActions<Props extends ScreenProps>(Screen: ComponentType<Props>) {
  return function WithNavigationActions(props: Props) {
    return (
      <PlenoroNavigatorContextContainer navigator={props.navigator}>
        <Screen {...props} />
      </PlenoroNavigatorContextContainer>
    );
  };
}
