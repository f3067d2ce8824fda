import { StyleSheet } from 'react-native';
import { KzTouchableOpacity, type KzTouchableOpacityProps } from './KzTouchableOpacity';
import { KzView } from './KzView';

/** A press ends as soon as it leaves a panel button, since it may have become a drag into the scene. */
export const NO_RETENTION = { top: 0, left: 0, bottom: 0, right: 0 };

export interface ButtonWrapperProps extends KzTouchableOpacityProps {
  stopEventPropagation?: boolean;
}

/** Makes anything pressable. */
export function ButtonWrapper({ stopEventPropagation = true, children, ...other }: ButtonWrapperProps) {
  return (
    <KzView stopEventPropagation={stopEventPropagation} style={styles.wrapper}>
      <KzTouchableOpacity pressRetentionOffset={NO_RETENTION} {...other}>
        <KzView style={styles.content}>{children}</KzView>
      </KzTouchableOpacity>
    </KzView>
  );
}

const styles = StyleSheet.create({
  wrapper: { alignSelf: 'center' },
  content: { width: '100%', height: '100%' },
});
