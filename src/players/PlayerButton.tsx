import { useContext } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { getCornerInset } from '#/editor/shell/exploreBarLayout';
import { Colors } from '#/ui/appKit/Colors';
import { DiagonalGradient } from '#/ui/appKit/DiagonalGradient';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Icon } from '#/ui/appKit/icons/Icon';
import type { IconName } from '#/ui/appKit/icons/Icons';
import { Touchable } from '#/ui/appKit/Touchable';
import { Colors as PanelColors } from '#/ui/panelKit/Colors';

/** @public */
export const styleConstants = { iconSize: 48, infoButtonTop: 44, infoButtonLeft: 24, infoButtonWidth: 48 };

const { iconSize, infoButtonTop, infoButtonLeft: side, infoButtonWidth } = styleConstants;

/** The positions of the controls over a player. */
export const corners = StyleSheet.create({
  topLeft: { top: infoButtonTop, left: side },
  topRight: { top: infoButtonTop, right: side },
  belowTopRight: { top: 102, right: side },
  bottomLeft: { bottom: side, left: side },
});

interface Props {
  icon: IconName;
  label: string;
  testID: string;
  onPress(): void;
  position: StyleProp<ViewStyle>;
  /** Uses the brand gradient instead of the translucent background. */
  isPrimary?: boolean;
}

/** An icon button that floats over a player. */
export function PlayerButton({ icon, label, testID, onPress, position, isPrimary }: Props) {
  const marginHorizontal = getCornerInset(useContext(DimensionsContext).width) - side;
  return (
    <Touchable
      label={label}
      testID={testID}
      onPress={() => onPress()}
      style={[styles.button, position, { marginHorizontal }]}
    >
      {isPrimary && <DiagonalGradient />}
      <Icon name={icon} size={icon === 'close' ? 16 : 22} color={Colors.White} style={styles.icon} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    width: infoButtonWidth,
    height: iconSize,
    borderRadius: 16,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: PanelColors.mobileWebUIBackground,
  },
  icon: { position: 'relative' },
});
