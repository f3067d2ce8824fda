import { useContext } from 'react';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { ANALYTICS_EVENTS as EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { messageOf } from '#/core/messageOf';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { AnalyticsHelper } from '#/core/telemetry/AnalyticsHelper';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { isDraft } from '#/data/spaces/privacySettings';
import { useSpaceUpdate } from '#/data/spaces/SpaceUpdateContainer';
import { getRemixOverrideTrailerPlaybackID, isTrailerReady } from '#/data/spaces/spaceHelpers';
import type { SpaceMin } from '#/data/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { BlankView } from '#/ui/appKit/BlankView';
import { alertFailure } from '../alertFailure';
import { UnavailableSpace } from '../UnavailableScreen';
import { useIsActiveScreen } from '../useIsActiveScreen';
import { useTransitions } from '../useTransitions';
import { editorScreenOf } from './editorScreenOf';
import { returnToOrigin } from './returnToOrigin';
import { SpaceEditController, type SpaceEdits } from './SpaceEditController';
import { SpaceEditPresentational } from './SpaceEditPresentational';
import { SpaceWithParentLoader } from './SpaceWithParentLoader';
import { publishPrivacyOf, saveInputOf } from './spaceUpdateInputs';
import { VisibilitySettingsList } from './VisibilitySettingsList';
import { withSpaceEditBackHandler } from './withSpaceEditBackHandler';

const log = new ChannelLogger('SpaceEdit');

type ScreenProps = PropsOfScreen<'SPACE_EDIT'>;

interface FormProps extends ScreenProps {
  stored: SpaceMin;
  parent: SpaceMin | null;
  edits: SpaceEdits;
}

function SpaceEditForm({ spaceID, publishFlow = false, navigator, stored, parent, edits }: FormProps) {
  const { editedSpace: space, onSpaceChange, toggleVisiblityScreen } = edits;
  const flags = useContext(FlagsContext).settings;
  const analytics = useContext(AnalyticsContext);
  const { updateSpace, error } = useSpaceUpdate({ user: useContext(LoggedInContext) });
  const { forward } = useTransitions();
  const isActive = useIsActiveScreen(navigator, 'SPACE_EDIT');
  const track = (event: string, properties?: object) =>
    analytics.logEvent(event, { space: space.id, ...properties });

  function save() {
    updateSpace(saveInputOf(space, stored, publishFlow)).catch((failure) => {
      log.warn('Failed to save a space', messageOf(failure));
      // Navigation does not wait for the save, so this screen's error text is usually gone by now.
      if (!isActive()) alertFailure('Your changes were not saved');
    });
  }

  function goToEditRemotePlay() {
    if (publishFlow) save();
    track(EVENTS.GO_TO_EDIT_REMOTE_PLAY);
    navigator.pushScreen(editorScreenOf(space, publishFlow), forward);
  }

  function exitWithoutSave() {
    track(EVENTS.GO_BACK);
    if (space.state === 'REMIX_PENDING') goToEditRemotePlay();
    else returnToOrigin(navigator);
  }

  function exitWithSave() {
    track(EVENTS.SAVE);
    save();
    exitWithoutSave();
  }

  function goToPublish() {
    save();
    // A blank title is not saved.
    const passedInSpace = space.name?.trim() ? space : { ...space, name: stored.name };
    const { remixParentID } = space;
    if (flags.enableRemix && remixParentID && !isTrailerReady(space)) {
      track(EVENTS.GO_TO_TRAILER_PROCESSING, { remixParentID });
      navigator.pushScreen({ name: 'REMIX_TRAILER_PROCESSING', spaceID, passedInSpace }, forward);
    } else {
      track(EVENTS.GO_TO_PUBLISH);
      navigator.pushScreen({ name: 'SPACE_PUBLISH', spaceID, passedInSpace, publishFlow }, forward);
    }
  }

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
      tempCaption={edits.tempCaption}
      publishFlow={publishFlow}
      overrideTrailerPlaybackID={getRemixOverrideTrailerPlaybackID(stored, parent)}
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

function SpaceEditScreen(props: ScreenProps) {
  const analytics = useContext(AnalyticsContext);
  return (
    <SpaceWithParentLoader spaceID={props.spaceID}>
      {({ space: stored, loading }, parent) => {
        if (!stored) return loading ? <BlankView /> : <UnavailableSpace navigator={props.navigator} />;
        const space = props.passedInSpace ?? stored;
        return (
          <SpaceEditController
            initialSpace={{ ...space, newPrivacy: publishPrivacyOf(space, props.publishFlow) }}
          >
            {(edits) => (
              <>
                <AnalyticsHelper analytics={analytics} screenName="space_edit_screen" />
                <SpaceEditForm {...props} stored={stored} parent={parent} edits={edits} />
              </>
            )}
          </SpaceEditController>
        );
      }}
    </SpaceWithParentLoader>
  );
}

/** Edits the details of a space, on its own or as the first step of publishing. */
export const SpaceEditScreenComponent = withSpaceEditBackHandler(SpaceEditScreen, true);
