import { StyleSheet } from 'react-native';
import { Colors } from './Colors';
import { Header, HeaderButton, type HeaderProps, HeaderTitle } from './headerParts';

/** Screen header: close on the left, back or confirm on the right. */
export function HeaderBarFlipped({
  title,
  backCallback,
  confirmText,
  confirmCallback,
  closeCallback,
  closeText,
  ...rest
}: HeaderProps) {
  const hasConfirm = !!confirmText && !!confirmCallback;
  const press = hasConfirm ? confirmCallback : backCallback;
  return (
    <Header
      {...rest}
      // Narrow slots leave room for a longer title.
      slotWidth={press ? 130 : 90}
      left={
        closeCallback && (
          <HeaderButton
            testID="exit_button"
            name="Close"
            onPress={closeCallback}
            icon={closeText ? undefined : 'back'}
            text={closeText}
            style={hasConfirm ? styles.closeBesideConfirm : styles.close}
          />
        )
      }
      title={<HeaderTitle>{title}</HeaderTitle>}
      right={
        press && (
          <HeaderButton
            testID="right_header_button"
            name="Back"
            uppercase
            onPress={press}
            icon={hasConfirm ? undefined : 'back'}
            text={hasConfirm ? confirmText : 'back'}
            color={hasConfirm ? Colors.Purple : Colors.Black}
            style={styles.action}
          />
        )
      }
    />
  );
}

const styles = StyleSheet.create({
  close: { width: 90, paddingLeft: 24, justifyContent: 'flex-start' },
  closeBesideConfirm: { paddingHorizontal: 20 },
  action: { minWidth: 48, marginRight: 12 },
});
