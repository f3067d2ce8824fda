import { type ComponentType, type Ref, useImperativeHandle } from 'react';
import type { SpaceEditParams } from '#/app/navigation/mainScreens';
import type { HandlesBackPress, Navigator } from '#/core/types/Navigator';

interface FlowProps extends Omit<SpaceEditParams, 'spaceID'> {
  navigator: Pick<Navigator, 'pushScreen'>;
}

/** Goes back to the edit screen with the unsaved changes, if the screen carries any. */
export function handleSpaceEditBack(props: FlowProps, defaultHandler: () => unknown): void {
  const { navigator, passedInSpace, publishFlow } = props;
  if (!passedInSpace || passedInSpace.state === 'REMIX_PENDING') defaultHandler();
  else navigator.pushScreen({ name: 'SPACE_EDIT', spaceID: passedInSpace.id, passedInSpace, publishFlow });
}

/** Makes the hardware back button return from a screen of the edit and publish flow to the edit screen. */
export function withSpaceEditBackHandler<Props extends FlowProps>(Screen: ComponentType<Props>) {
  return function WithSpaceEditBackHandler({ ref, ...rest }: Props & { ref?: Ref<HandlesBackPress> }) {
    const props = rest as unknown as Props;
    useImperativeHandle(ref, () => ({
      handleBackPress: (defaultHandler) => handleSpaceEditBack(props, defaultHandler),
    }));
    return <Screen {...props} />;
  };
}
