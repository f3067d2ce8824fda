import { type Ref, useContext, useImperativeHandle } from 'react';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import type { PassedInSpace } from '#/app/navigation/mainScreens';
import { alertFailure } from '#/app/overlays/alertFailure';
import { ANALYTICS_EVENTS as EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { messageOf } from '#/core/messageOf';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { AnalyticsHelper } from '#/core/telemetry/AnalyticsHelper';
import type { HandlesBackPress, PropsOfScreen } from '#/core/types/Navigator';
import { isDraft } from '#/data/spaces/privacySettings';
import { useSpaceUpdate } from '#/data/spaces/SpaceUpdateContainer';
import { getRemixOverrideTrailerPlaybackID, isTrailerReady } from '#/data/spaces/spaceHelpers';
import type { SpaceMin } from '#/data/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { useAfterTyping } from '#/ui/useAfterTyping';
import { SpacePlaceholder } from '../SpacePlaceholder';
import { useIsActiveScreen } from '../useIsActiveScreen';
import { useTransitions } from '../useTransitions';
import { editorScreenOf } from './editorScreenOf';
import { returnToOrigin } from './returnToOrigin';
import { SpaceEditPresentational } from './SpaceEditPresentational';
import { useEditedSpace, withoutBlankName } from './spaceEdits';
import { saveInputOf } from './spaceUpdateInputs';
import { updateInOrder } from './updateInOrder';
import { useSpaceEditController } from './useSpaceEditController';
import { useSpaceWithParent } from './useSpaceWithParent';
import { VisibilitySettingsList } from './VisibilitySettingsList';

const log = new ChannelLogger('SpaceEdit');

type ScreenProps = PropsOfScreen<'SPACE_EDIT'> & { ref?: Ref<HandlesBackPress> };

interface FormProps extends ScreenProps {
  stored: SpaceMin | undefined;
  parent: SpaceMin | null;
  space: PassedInSpace;
}

function SpaceEditForm({ spaceID, publishFlow = false, navigator, ref, stored, parent, space }: FormProps) {
  const { onSpaceChange, toggleVisiblityScreen, ...edits } = useSpaceEditController(space, navigator);
  const flags = useContext(FlagsContext).settings;
  const analytics = useContext(AnalyticsContext);
  const { updateSpace, error } = useSpaceUpdate({ user: useContext(LoggedInContext) });
  const { forward } = useTransitions();
  const isActive = useIsActiveScreen(navigator, 'SPACE_EDIT');
  const track = (event: string, properties?: object) =>
    analytics.logEvent(event, { space: space.id, ...properties });

  function send(input: Parameters<typeof updateSpace>[0]) {
    void updateInOrder(input, async (merged, signal) => {
      try {
        await updateSpace(merged, signal);
      } catch (failure) {
        if (signal.aborted) return;
        log.warn('Failed to save a space', messageOf(failure));
        // Navigation does not wait for the save, so this screen's error text is usually gone by now.
        if (!isActive()) alertFailure('Your changes were not saved', () => send(merged));
      }
    });
  }

  function save() {
    const input = saveInputOf(space, publishFlow);
    // Without the privacy of a publish request that it replaces: the user has gone back from that step.
    if (input) send(publishFlow ? { ...input, privacy: undefined } : input);
  }

  useImperativeHandle(ref, () => ({
    handleBackPress() {
      if (publishFlow) save();
      returnToOrigin(navigator, spaceID);
    },
    handleCover(proceed) {
      if (publishFlow) save();
      proceed();
    },
  }));

  function goToEditRemotePlay() {
    if (publishFlow) save();
    track(EVENTS.GO_TO_EDIT_REMOTE_PLAY);
    navigator.pushScreen(editorScreenOf(space, publishFlow), forward);
  }

  function exitWithoutSave() {
    track(EVENTS.GO_BACK);
    if (space.state === 'REMIX_PENDING') goToEditRemotePlay();
    else returnToOrigin(navigator, spaceID);
  }

  const exitWithSave = useAfterTyping(() => {
    track(EVENTS.SAVE);
    save();
    exitWithoutSave();
  });

  const goToPublish = useAfterTyping(() => {
    save();
    const passedInSpace = withoutBlankName(space, stored);
    const { remixParentID } = space;
    if (flags.enableRemix && remixParentID && !isTrailerReady(space)) {
      track(EVENTS.GO_TO_TRAILER_PROCESSING, { remixParentID });
      navigator.pushScreen({ name: 'REMIX_TRAILER_PROCESSING', spaceID, passedInSpace }, forward);
    } else {
      track(EVENTS.GO_TO_PUBLISH);
      navigator.pushScreen({ name: 'SPACE_PUBLISH', spaceID, passedInSpace, publishFlow }, forward);
    }
  });

  function goToEditPOI() {
    track(EVENTS.GO_TO_EDIT_POI);
    navigator.pushScreen({ name: 'UPDATE_SPACE_POI', spaceID, passedInSpace: space, publishFlow }, forward);
  }

  if (edits.onVisibilityEdit) {
    return (
      <VisibilitySettingsList
        privacy={space.newPrivacy}
        onBack={toggleVisiblityScreen}
        onChange={(privacy) => {
          onSpaceChange('newPrivacy', privacy);
          toggleVisiblityScreen();
        }}
      />
    );
  }
  const hasSettings = !space.remixParentID && (publishFlow || !isDraft(space.privacy));
  return (
    <SpaceEditPresentational
      space={space}
      storedCaption={stored?.caption}
      tempCaption={edits.tempCaption}
      publishFlow={publishFlow}
      overrideTrailerPlaybackID={getRemixOverrideTrailerPlaybackID(space, parent)}
      error={error}
      enableHideGPSPin={hasSettings && flags.enableHideGPSPin && !flags.enableHideFeedMap}
      enableVisibilitySetting={hasSettings && flags.enableVisibilitySetting}
      enableHashTags={flags.enableHashTags}
      onNameChange={(name) => {
        track(EVENTS.EDIT_TITLE);
        onSpaceChange('name', name);
      }}
      onHideGPSChange={(hide) => {
        track(EVENTS.TOGGLE_HIDE_GPS_PIN, { hide });
        onSpaceChange('hideGPS', hide);
      }}
      onCaptionChangeTemp={edits.onCaptionChangeTemp}
      onCaptionChange={(caption) => {
        track(EVENTS.EDIT_CAPTION);
        onSpaceChange('caption', caption);
      }}
      goToVisibilitySettings={toggleVisiblityScreen}
      {...{ exitWithSave, exitWithoutSave, goToPublish, goToEditPOI, goToEditRemotePlay }}
    />
  );
}

/** Edits the details of a space, on its own or as the first step of publishing. */
export function SpaceEditScreenComponent(props: ScreenProps) {
  const analytics = useContext(AnalyticsContext);
  const { space: stored, loading, parent } = useSpaceWithParent(props.spaceID);
  const space = useEditedSpace({ ...props, stored });
  if (!space) return <SpacePlaceholder loading={loading} navigator={props.navigator} />;
  return (
    <>
      <AnalyticsHelper analytics={analytics} screenName="space_edit_screen" />
      <SpaceEditForm {...props} stored={stored} parent={parent} space={space} />
    </>
  );
}
