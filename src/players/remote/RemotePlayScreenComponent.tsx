import { type Ref, useImperativeHandle } from 'react';
import { PlenoroNavigatorContextContainer } from '#/app/actions/PlenoroNavigatorContext';
import type { HandlesBackPress, PropsOfScreen } from '#/core/types/Navigator';
import type { SpaceMin } from '#/data/types';
import { ErrorScreen } from '#/ui/screens/ErrorScreen';
import { RemotePlayPresentational } from './RemotePlayPresentational';
import { useRemotePlay } from './useRemotePlay';

type Props = PropsOfScreen<'REMOTE_PLAY'> & { ref?: Ref<HandlesBackPress> };

/** Shows a space in the web space viewer, with the app's controls over it. */
export function RemotePlayScreenComponent(props: Props) {
  if (props.space?.id) return <RemotePlayScreen {...props} space={props.space} />;
  // A link can name this screen without a space.
  const goBack = { id: 'go_back_button', text: 'GO BACK', onPress: () => props.navigator.popScreen() };
  return <ErrorScreen title="We couldn't access this space!" buttons={[goBack]} />;
}

function RemotePlayScreen(props: Props & { space: SpaceMin }) {
  const {
    ref,
    layerName,
    commentsOpen = false,
    shareOpen = false,
    externalUrl = '',
    editMode = false,
  } = props;
  const play = useRemotePlay(props, props.space);
  useImperativeHandle(ref, () => play.screenHandle);
  return (
    <PlenoroNavigatorContextContainer navigator={play.guardedNavigator}>
      <RemotePlayPresentational
        {...play}
        {...{ layerName, commentsOpen, shareOpen, externalUrl, editMode }}
      />
    </PlenoroNavigatorContextContainer>
  );
}
