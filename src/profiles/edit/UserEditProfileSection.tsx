import { useRef, useState } from 'react';
import { type LayoutChangeEvent, ScrollView, StyleSheet, View } from 'react-native';
import type { ProfileField } from '#/app/navigation/mainScreens';
import { keyboard } from '#/platform/keyboard';
import { Colors } from '#/ui/appKit/Colors';
import { DiagonalGradient } from '#/ui/appKit/DiagonalGradient';
import { Icon } from '#/ui/appKit/icons/Icon';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { TextInput } from '#/ui/appKit/TextInput';
import { Touchable } from '#/ui/appKit/Touchable';
import { UserAvatar } from '#/ui/appKit/UserAvatar';
import { KeyboardSpacer } from '#/ui/panelKit/KeyboardSpacer';
import { useAnnouncement } from '#/ui/useAnnouncement';
import { ScreenAnalytics } from '../HeaderPage';
import type { EditedUser } from './useEditProfileController';

const KEYBOARD_CLEARANCE = 150;

type FieldSpec = readonly [
  field: ProfileField,
  caption: string,
  placeholder: string,
  testID: string,
  max?: number,
];

const ONE_NAME: FieldSpec[] = [['firstName', 'Name', 'Enter your name', 'first_name_input']];
const TWO_NAMES: FieldSpec[] = [
  ['firstName', 'First Name', 'Enter your first name', 'first_name_input'],
  ['lastName', 'Last Name', 'Enter your last name', 'last_name_input'],
];
const OTHER_FIELDS: FieldSpec[] = [
  ['username', 'Username', 'Enter your username', 'username_input', 30],
  ['city', 'Location', 'Enter your location', 'location_input'],
  ['bio', 'Biography', 'Enter your bio', 'biography_input', 255],
];

interface FieldProps {
  spec: FieldSpec;
  value: string;
  /** Returns whether the form accepts the value. */
  onChange(value: string): boolean;
  /** Gets the field's lower edge within the form. */
  onFocus(bottom: number): void;
}

/** Keeps what the user types, even when the form rejects it. */
function Field({ spec: [field, caption, placeholder, testID, max], value, onChange, onFocus }: FieldProps) {
  const [rejected, setRejected] = useState<string>();
  const bottom = useRef(0);
  const measure = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    bottom.current = layout.y + layout.height;
  };
  return (
    <View onLayout={measure}>
      <Text bold size={12} color={Colors.Grey}>
        {caption}
      </Text>
      <TextInput
        testID={testID}
        placeholder={placeholder}
        maxLength={max}
        value={rejected ?? value}
        onChangeText={(text) => setRejected(onChange(text) ? undefined : text)}
        onFocus={() => onFocus(bottom.current)}
        onSubmitEditing={keyboard.dismiss}
        autoCapitalize={field === 'username' ? 'none' : undefined}
        autoCorrect={field === 'bio'}
        style={{ input: styles.input }}
      />
    </View>
  );
}

/** Keeps the focused field clear of the lower edge of a scroll view, which the keyboard shortens. */
function useFieldInView() {
  const ref = useRef<ScrollView>(null);
  const [state] = useState({ height: 0, offset: 0, bottom: 0 });
  const update = (change: Partial<typeof state>) => {
    const { height, offset, bottom } = Object.assign(state, change);
    const y = bottom + KEYBOARD_CLEARANCE - height;
    if (bottom && y > offset) ref.current?.scrollTo({ y });
  };
  return { ref, state, update };
}

interface Props {
  user: EditedUser;
  error: string | null;
  onChangeProfileField(field: ProfileField, value: string): boolean;
  changePhoto(): void;
  uploadingImage: boolean;
  save(): void;
  enableOneScreenSignUp: boolean;
}

/** The form of the edit profile screen. */
export function UserEditProfileSection({
  user,
  error,
  onChangeProfileField,
  uploadingImage,
  ...props
}: Props) {
  const scroll = useFieldInView();
  useAnnouncement(error);
  return (
    <>
      <ScreenAnalytics screenName="edit_profile_screen" />
      {/* Outside the scroll view, or it could be out of sight when it keeps the form from saving. */}
      {!!error && (
        <View role="alert" style={styles.error}>
          <Text testID="error_label" size={14} lineHeight={20} color={Colors.Red} textAlign="center">
            {error}
          </Text>
        </View>
      )}
      <ScrollView
        ref={scroll.ref}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.form}
        onLayout={({ nativeEvent }) => scroll.update({ height: nativeEvent.layout.height })}
        scrollEventThrottle={100}
        onScroll={({ nativeEvent }) => Object.assign(scroll.state, { offset: nativeEvent.contentOffset.y })}
      >
        <View testID="profile_picture" style={styles.photo}>
          <UserAvatar
            key={user.profileUrl}
            profileUrl={user.profileUrl}
            loading={uploadingImage}
            disableDefault
            style={styles.avatar}
          />
          <Touchable
            testID="change_photo_button"
            label="Change photo"
            hitSlop={4}
            onPress={props.changePhoto}
            style={styles.photoButton}
          >
            <View style={styles.photoDisc}>
              <DiagonalGradient />
              <Icon name="photo" size={18} color={Colors.White} style={styles.icon} />
            </View>
          </Touchable>
        </View>
        {[...(props.enableOneScreenSignUp ? ONE_NAME : TWO_NAMES), ...OTHER_FIELDS].map((spec) => (
          <Field
            key={spec[0]}
            spec={spec}
            value={user[spec[0]] ?? ''}
            onChange={(value) => onChangeProfileField(spec[0], value)}
            onFocus={(bottom) => scroll.update({ bottom })}
          />
        ))}
        <PrimaryButton
          largeText
          text="SAVE"
          testID="save_button"
          disabled={uploadingImage}
          onPress={props.save}
        />
      </ScrollView>
      <KeyboardSpacer />
    </>
  );
}

const styles = StyleSheet.create({
  error: { paddingVertical: 12, paddingHorizontal: 24 },
  form: { padding: 24, paddingBottom: 72, gap: 24 },
  input: { fontSize: 18 },
  photo: { alignSelf: 'center' },
  avatar: {
    width: 120,
    height: 120,
    borderRadius: 60,
    justifyContent: 'center',
    backgroundColor: Colors.GreyLight,
  },
  photoButton: { position: 'absolute', right: 0, bottom: 0 },
  photoDisc: { width: 36, height: 36, borderRadius: 18, overflow: 'hidden' },
  icon: { margin: 9 },
});
