import { useContext, useEffect } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { useScreenProps } from '#/app/navigation/useScreenProps';
import { useProfilePhoto } from '#/app/photo/useProfilePhoto';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { messageOf } from '#/core/messageOf';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { useFreshUser, useUserUpdate } from '#/data/users/userContainers';
import { ChannelLogger } from '#/runtime/logging/log';
import { Colors } from '#/ui/appKit/Colors';
import { HeaderBar } from '#/ui/appKit/HeaderBar';
import { useAfterTyping } from '#/ui/useAfterTyping';
import { useStableCallback } from '#/ui/useStableCallback';
import { HeaderPage } from '../HeaderPage';
import { UserEditProfileSection } from './UserEditProfileSection';
import { useEditProfileController } from './useEditProfileController';

const log = new ChannelLogger('EditProfile');

function describeFailure(message: string, verboseLogs: boolean): string {
  if (verboseLogs) return message;
  return message.includes('unique constraint error')
    ? 'Sorry, that username is taken.'
    : 'Something went wrong';
}

/** Edits the signed-in user's names, location, bio and photo. */
export function EditProfileScreenComponent({ navigator, ...edits }: PropsOfScreen<'EDIT_PROFILE'>) {
  const { verboseLogs, enableOneScreenSignUp } = useContext(FlagsContext).settings;
  const { userUpdate, user: updatedUser, loading, error } = useUserUpdate();
  const user = useContext(LoggedInContext);
  useFreshUser({ id: user.id });
  // A link can open this screen with no profile below it.
  const goBack = useStableCallback(() => navigator.popScreensUntil('PROFILE') || navigator.popScreen());
  const form = useEditProfileController({
    user,
    edits,
    setEdits: useScreenProps(navigator),
    save(input) {
      if (Object.keys(input).length === 0) return goBack();
      userUpdate(input).catch((failure) => log.warn('Failed to save', messageOf(failure)));
    },
    analytics: useContext(AnalyticsContext),
    enableOneScreenSignUp,
  });
  const { changePhoto, uploadingImage, cropper } = useProfilePhoto({
    onImageUpload: (key) => form.onChangeProfileField('profileUrl', key),
    onFailure: form.setInputError,
  });

  useEffect(() => {
    if (updatedUser) goBack();
  }, [updatedUser, goBack]);

  // Saving now would leave out the new photo.
  const save = useAfterTyping(() => !uploadingImage && form.save());

  return (
    <HeaderPage
      header={
        <HeaderBar title="Edit Profile" confirmText="SAVE" confirmCallback={save} closeCallback={goBack} />
      }
    >
      {loading ? (
        <ActivityIndicator aria-label="Saving" size="large" color={Colors.Purple} style={styles.spinner} />
      ) : (
        <UserEditProfileSection
          user={form.user}
          error={form.inputError ?? (error ? describeFailure(messageOf(error), verboseLogs) : null)}
          onChangeProfileField={form.onChangeProfileField}
          changePhoto={changePhoto}
          uploadingImage={uploadingImage}
          save={save}
          enableOneScreenSignUp={enableOneScreenSignUp}
        />
      )}
      {cropper}
    </HeaderPage>
  );
}

const styles = StyleSheet.create({ spinner: { flex: 1 } });
