import { useLayoutEffect } from 'react';
import { backButton } from '#/platform/backButton';
import { useStableCallback } from '#/ui/useStableCallback';

/** Takes the back button from the navigator while the component is mounted. */
export function useBackButton(onPress: () => void): void {
  const handlePress = useStableCallback(() => {
    onPress();
    return true;
  });
  useLayoutEffect(() => backButton.onPress(handlePress), [handlePress]);
}
