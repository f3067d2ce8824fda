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
    ];
    return () => {
      for (const unsubscribe of subscriptions) unsubscribe();
    };
  }, []);
  return <View style={{ height }} />;
}
