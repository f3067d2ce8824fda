import { useLayoutEffect } from 'react';
import { backButton } from '#/platform/backButton';
import { useStableCallback } from '#/ui/useStableCallback';

/** Takes the back button from the navigator while the component is mounted and enabled. */
export function useBackButton(onPress: () => void, isEnabled = true): void {
  const handlePress = useStableCallback(() => {
    onPress();
    return true;
  });
  useLayoutEffect(() => (isEnabled ? backButton.onPress(handlePress) : undefined), [handlePress, isEnabled]);
}
