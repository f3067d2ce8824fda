import { type ImageStyle, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { ButtonWrapper, type ButtonWrapperProps } from '#/ui/panelKit/ButtonWrapper';
import { Colors } from '#/ui/panelKit/Colors';
import { KzView } from '#/ui/panelKit/KzView';
import { Spinner } from '#/ui/panelKit/Spinner';
import { RemoteImage } from '#/ui/RemoteImage';

export interface IconButtonProps extends Pick<ButtonWrapperProps, 'onPress' | 'testID'> {
  label: string;
  icon: string;
  size: number;
  iconSize: number;
  showSpinner?: boolean;
  styleOverrides?: { button?: StyleProp<ViewStyle>; image?: StyleProp<ImageStyle> };
}

/** A round button with one of the notes icons. */
export function IconButton({
  label,
  icon,
  size,
  iconSize,
  showSpinner,
  styleOverrides,
  ...other
}: IconButtonProps) {
  return (
    <ButtonWrapper
      aria-label={label}
      aria-busy={showSpinner}
      style={{ width: size, height: size }}
      {...other}
    >
      <KzView style={[styles.face, { borderRadius: size / 2 }, styleOverrides?.button]}>
        {showSpinner ? (
          <Spinner />
        ) : (
          <RemoteImage
            uri={icon}
            resizeMode="contain"
            style={[{ width: iconSize, height: iconSize }, styleOverrides?.image]}
          />
        )}
      </KzView>
    </ButtonWrapper>
  );
}

const styles = StyleSheet.create({
  face: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.transparentBackground,
  },
});
