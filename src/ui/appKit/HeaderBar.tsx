import { StyleSheet } from 'react-native';
import { Colors } from './Colors';
import { Header, HeaderButton, type HeaderProps, HeaderTitle } from './headerParts';

export interface HeaderBarProps extends HeaderProps {
  backText?: string;
  noBackArrow?: boolean;
}

/** Screen header: back or confirm on the left, close on the right. */
export function HeaderBar({
  title,
  backCallback,
  backText = 'back',
  noBackArrow = false,
  confirmText,
  confirmCallback,
  closeCallback,
  closeText,
  ...rest
}: HeaderBarProps) {
  const hasConfirm = !!confirmText && !!confirmCallback;
  const press = hasConfirm ? confirmCallback : backCallback;
  return (
    <Header
      {...rest}
      slotWidth={90}
      left={
        press && (
          <HeaderButton
            testID="left_header_button"
            name="Back"
            uppercase
            onPress={press}
            icon={hasConfirm || noBackArrow ? undefined : 'back'}
            text={hasConfirm ? confirmText : backText}
            color={hasConfirm ? Colors.Purple : Colors.Black}
            style={hasConfirm ? styles.confirm : backText ? styles.back : styles.arrow}
          />
        )
      }
      title={
        <HeaderTitle testID="header_title" style={styles.title}>
          {title}
        </HeaderTitle>
      }
      right={
        closeCallback && (
          <HeaderButton
            testID="exit_button"
            name="Close"
            onPress={closeCallback}
            icon={closeText ? undefined : 'close'}
            text={closeText}
            style={styles.close}
          />
        )
      }
    />
  );
}

const styles = StyleSheet.create({
  back: { width: 90 },
  arrow: { width: 58 },
  confirm: { paddingHorizontal: 24 },
  title: { minHeight: 24 },
  close: { minWidth: 48, marginRight: 12 },
});
