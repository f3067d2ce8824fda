import { StyleSheet, Switch, type SwitchProps } from 'react-native';
import { Colors } from '#/ui/panelKit/Colors';
import { Constants } from '#/ui/panelKit/Constants';
import { KzText } from '#/ui/panelKit/KzText';
import { KzView } from '#/ui/panelKit/KzView';
import { ListStyles } from '#/ui/panelKit/List';
import { SWITCH_COLORS } from './switchColors';

export interface DualLabelSwitchProps extends SwitchProps {
  labelOff: string;
  labelOn: string;
}

/** A controlled switch with a label on each side. */
export function DualLabelSwitch({ labelOff, labelOn, ...switchProps }: DualLabelSwitchProps) {
  return (
    <KzView stopEventPropagation pointerEvents="auto" style={[ListStyles.white, styles.row]}>
      <KzText style={styles.label}>{labelOff}</KzText>
      <KzView style={styles.track}>
        <Switch aria-label={labelOn} {...SWITCH_COLORS} {...switchProps} />
      </KzView>
      <KzText style={styles.label}>{labelOn}</KzText>
    </KzView>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'center',
    gap: Constants.listSpacing,
    paddingVertical: Constants.padding,
    paddingHorizontal: 2 * Constants.padding,
  },
  label: { color: 'black' },
  track: { backgroundColor: Colors.gray, borderRadius: Constants.innerRadius, transform: [{ scale: 0.8 }] },
});
