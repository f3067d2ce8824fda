import { useContext } from 'react';
import { ScrollView, StyleSheet, Switch, TextInput, View } from 'react-native';
import type { PassedInSpace } from '#/app/navigation/mainScreens';
import { FAILURE_MESSAGE } from '#/app/overlays/alertFailure';
import { COPIES } from '#/core/constants/COPIES';
import { StatusBarStyler } from '#/core/device/StatusBarStyler';
import { getSettingById } from '#/data/spaces/privacySettings';
import { SpaceInfoPOIBadge } from '#/feeds/space/SpaceInfoPOIBadge';
import { device } from '#/platform/device';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { HeaderBarFlipped } from '#/ui/appKit/HeaderBarFlipped';
import { InputStyles } from '#/ui/appKit/InputStyles';
import { Icon } from '#/ui/appKit/icons/Icon';
import { ModalController } from '#/ui/appKit/ModalController';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { MAX_NAME_LENGTH, MAX_STORED_NAME_LENGTH } from '../naming/NameSpaceController';
import { CAPTION_PLACEHOLDER, CaptionCounter } from './CaptionCounter';
import { SpaceEditCaptionOverlay } from './SpaceEditCaptionOverlay';
import { SpaceEditThumbnail } from './SpaceEditThumbnail';
import { TapToFocusArea } from './TapToFocusArea';

interface Props {
  space: PassedInSpace;
  storedCaption: string | null | undefined;
  tempCaption: string;
  publishFlow: boolean;
  overrideTrailerPlaybackID: string | null;
  error: unknown;
  enableHideGPSPin: boolean;
  enableHashTags: boolean;
  enableVisibilitySetting: boolean;
  onNameChange(name: string): void;
  onHideGPSChange(hide: boolean): void;
  onCaptionChangeTemp(caption: string): void;
  onCaptionChange(caption: string): void;
  exitWithSave(): void;
  exitWithoutSave(): void;
  goToPublish(): void;
  goToEditPOI(): void;
  goToEditRemotePlay(): void;
  goToVisibilitySettings(): void;
}

const noop = () => {};

const Label = ({ text }: { text: string }) => (
  <Text bold size={16} lineHeight={22} color={Colors.Black}>
    {text}
  </Text>
);

function InfoRow({ space, onNameChange, goToEditPOI, goToEditRemotePlay, overrideTrailerPlaybackID }: Props) {
  const name = space.name ?? '';
  return (
    <View style={styles.info}>
      <View style={styles.infoTexts}>
        <TapToFocusArea>
          {({ setInputRef }) => (
            <>
              <View style={styles.inline}>
                <Label text={'Title \u00a0'} />
                <Icon name="edit-info" size={14} color={Colors.Grey} />
              </View>
              <TextInput
                ref={setInputRef}
                testID="space_title_input"
                aria-label="Title"
                placeholder="name"
                placeholderTextColor={Colors.Grey}
                selectionColor={Colors.Pink}
                multiline
                blurOnSubmit
                // A browser inserts a line break unless there is a handler.
                onSubmitEditing={noop}
                returnKeyType="done"
                // A full field would swallow what is typed.
                maxLength={name.length > MAX_NAME_LENGTH ? MAX_STORED_NAME_LENGTH : MAX_NAME_LENGTH}
                value={name}
                // Shift+Enter and pasted text can still contain line breaks.
                onChangeText={(text) => onNameChange(text.replace(/\s*\n\s*/g, ' '))}
                style={styles.title}
              />
            </>
          )}
        </TapToFocusArea>
        {!space.remixParentID && (
          <SpaceInfoPOIBadge
            name={space.pointOfInterest?.name || COPIES.SPACE_EDIT_DEFAULT_POI_NAME}
            iconColor={Colors.Purple}
            style={BADGE_STYLE}
            onPress={goToEditPOI}
          />
        )}
      </View>
      <SpaceEditThumbnail
        playbackID={space.trailerPlaybackID || overrideTrailerPlaybackID}
        buttonText="EDIT"
        onPress={goToEditRemotePlay}
      />
    </View>
  );
}

export function SpaceEditPresentational(props: Props) {
  const { space, publishFlow, exitWithSave, exitWithoutSave } = props;
  const { safeAreaBottomInset } = useContext(DimensionsContext);
  const caption = space.caption ?? '';
  return (
    <ModalController modalName="SpaceEditCaptionOverlay" defaultOpen={props.tempCaption !== caption}>
      {({ isOpen, toggleIsOpen }) => (
        <View style={styles.screen}>
          <StatusBarStyler statusBarStyle="dark-content" />
          {publishFlow ? (
            <HeaderBarFlipped title="Publish" closeCallback={exitWithSave} />
          ) : (
            <HeaderBarFlipped
              title="Edit"
              closeText="CANCEL"
              closeCallback={exitWithoutSave}
              confirmText="SAVE"
              confirmCallback={exitWithSave}
            />
          )}
          <ScrollView
            keyboardShouldPersistTaps="handled"
            contentContainerStyle={[styles.content, { paddingBottom: safeAreaBottomInset || 24 }]}
          >
            {!!props.error && (
              <Text testID="error_label" size={14} lineHeight={24} color={Colors.Red} textAlign="center">
                {FAILURE_MESSAGE}
              </Text>
            )}
            <InfoRow {...props} />
            {props.enableHideGPSPin && (
              <View style={[styles.section, styles.setting]}>
                <Label text="Hide GPS Pin" />
                <Switch
                  aria-label="Hide GPS Pin"
                  value={!!space.hideGPS}
                  onValueChange={props.onHideGPSChange}
                  trackColor={{ true: Colors.OpaquePurple, false: Colors.GreyMediumLight }}
                  {...THUMB_COLORS}
                />
              </View>
            )}
            {props.enableVisibilitySetting && (
              <Touchable
                testID="visibility_button"
                onPress={props.goToVisibilitySettings}
                style={[styles.section, styles.setting]}
              >
                <Label text="Visibility" />
                <View style={[styles.inline, styles.value]}>
                  <Text bold size={16} lineHeight={22} color={Colors.Purple}>
                    {getSettingById(space.newPrivacy).title}
                  </Text>
                  <Icon name="forward" size={10} color={Colors.Purple} />
                </View>
              </Touchable>
            )}
            {!isOpen && (
              <Touchable testID="edit_caption" onPress={toggleIsOpen} style={styles.section}>
                <Label text="Caption" />
                <Text
                  size={14}
                  lineHeight={20}
                  color={caption ? Colors.Black : Colors.Grey}
                  style={styles.caption}
                >
                  {caption || CAPTION_PLACEHOLDER}
                </Text>
                <CaptionCounter caption={caption} />
              </Touchable>
            )}
            {publishFlow && (
              <PrimaryButton
                testID="preview_publish_button"
                largeText
                text="NEXT"
                onPress={props.goToPublish}
                style={{ button: styles.next }}
              />
            )}
          </ScrollView>
          {isOpen && (
            <SpaceEditCaptionOverlay
              // Shows a caption that arrives from another device.
              key={props.storedCaption}
              caption={caption}
              tempCaption={props.tempCaption}
              onCaptionChangeTemp={props.onCaptionChangeTemp}
              onCaptionChangePerm={props.onCaptionChange}
              enableHashTags={props.enableHashTags}
              close={toggleIsOpen}
            />
          )}
        </View>
      )}
    </ModalController>
  );
}

/** React Native Web's switch has a separate prop for the active thumb colour. */
const THUMB_COLORS = { thumbColor: Colors.White, activeThumbColor: Colors.Purple };

const BADGE_STYLE = StyleSheet.create({
  container: { alignSelf: 'flex-start', maxWidth: '100%', backgroundColor: Colors.GreyLight },
  text: { color: Colors.Black },
});

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.White },
  content: { flexGrow: 1, paddingHorizontal: 24 },
  info: { flexDirection: 'row', gap: 16, paddingTop: 8, paddingBottom: 24 },
  infoTexts: { flex: 1, gap: 8 },
  inline: { flexDirection: 'row', alignItems: 'center' },
  title: {
    ...InputStyles.inputText,
    fontSize: 20,
    minHeight: 56,
    marginTop: 4,
    padding: 0,
    // For accents on the first line.
    paddingTop: 2,
    outlineWidth: 0,
    textAlignVertical: 'top',
    // On a phone a multi-line input grows by itself.
    ...(device.os === 'web' && { fieldSizing: 'content' }),
  },
  section: { paddingVertical: 20, borderTopWidth: 1, borderTopColor: Colors.GreyLight2 },
  setting: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  value: { gap: 8 },
  caption: { minHeight: 60, marginTop: 8 },
  next: { width: 327, maxWidth: '100%', marginTop: 'auto', alignSelf: 'center' },
});
