import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { keyboard } from '#/platform/keyboard';

/** As high as the on-screen keyboard, so that what stands above it stays in sight. */
export function KeyboardSpacer() {
  const [height, setHeight] = useState(0);
  useEffect(() => {
    const ends = [
      keyboard.onShow(({ endCoordinates }) => setHeight(endCoordinates?.height ?? 0)),
      keyboard.onHide(() => setHeight(0)),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, []);
  return <View style={{ height }} />;
}
