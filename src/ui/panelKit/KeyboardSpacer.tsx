import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { keyboard } from '#/platform/keyboard';

/** A spacer with the height of the on-screen keyboard, keeping the content above it visible. */
export function KeyboardSpacer() {
  const [height, setHeight] = useState(0);
  useEffect(() => {
    const subscriptions = [
      keyboard.onShow(({ endCoordinates }) => setHeight(endCoordinates?.height ?? 0)),
      keyboard.onHide(() => setHeight(0)),
      keyboard.keepPageInPlace(),
    ];
    return () => {
      for (const unsubscribe of subscriptions) unsubscribe();
    };
  }, []);
  useEffect(() => {
    if (height > 0) keyboard.revealField();
  }, [height]);
  return <View style={{ height }} />;
}
