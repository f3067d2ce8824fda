import { StyleSheet } from 'react-native';
import { OutlineButton, type OutlineButtonProps } from '#/ui/appKit/OutlineButton';

/** Stands under the message about a page that could not be loaded. */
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
