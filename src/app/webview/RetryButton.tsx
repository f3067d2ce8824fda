import { StyleSheet } from 'react-native';
import { OutlineButton, type OutlineButtonProps } from '#/ui/appKit/OutlineButton';

/** Shown below a page load error. */
export function RetryButton(props: Pick<OutlineButtonProps, 'color' | 'onPress'>) {
  return (
    <OutlineButton
      {...props}
      testID="retry_button"
      fontSize={14}
      lineHeight={24}
      paddingVertical={9}
      style={styles}
    >
      RETRY
    </OutlineButton>
  );
}

const styles = StyleSheet.create({ button: { width: 140, marginTop: 18 } });
