import { type ComponentType, useEffect, useMemo, useRef, useState } from 'react';
import { PanResponder, StyleSheet, View } from 'react-native';
import { AuthNavigator } from '#/accounts/AuthNavigator';
import { SignUpNavigator } from '#/accounts/SignUpNavigator';
import type { ScreenDescriptor } from '#/core/types/ScreenDescriptor';
import { debugKeys } from '#/platform/debugKeys';
import { loadLater } from '#/ui/loadLater';
import { chooseStack, type StackChoice, type StackFlags } from './chooseStack';

export const App = loadLater(() => import('./App').then((file) => file.App));
const Debug = loadLater(() => import('#/app/diagnostics/DebugScreen').then((file) => file.DebugScreen));

export const ROOT_STACKS: Record<
  StackChoice['stack'],
  ComponentType<{ initialScreen?: ScreenDescriptor }>
> = { PLENORO: App, AUTH: AuthNavigator, SIGNUP: SignUpNavigator };

const FINGERS = 3;

interface Props extends StackFlags {
  isAdvancedMode: boolean;
}

/** Shows the stack that fits the session. Another one takes its place only when the session asks for it. */
export function RootNavigator(props: Props) {
  const choice = chooseStack(props);
  const [mounted, setMounted] = useState(choice);
  if (choice.stack !== mounted.stack) setMounted(choice);

  /** Not known until somebody opens it: then it is loaded, and stays. */
  const [debugVisible, setDebugVisible] = useState<boolean>();
  const isAdvancedMode = useRef(props.isAdvancedMode);
  isAdvancedMode.current = props.isAdvancedMode;
  const { toggle, panHandlers } = useMemo(() => {
    const toggle = () => {
      if (isAdvancedMode.current) setDebugVisible((visible) => !visible);
    };
    const { panHandlers } = PanResponder.create({
      onMoveShouldSetPanResponderCapture: (_, { numberActiveTouches }) => numberActiveTouches === FINGERS,
      onPanResponderRelease: toggle,
    });
    return { toggle, panHandlers };
  }, []);
  useEffect(() => debugKeys.onPress(toggle), [toggle]);
  // Whoever signs in finds it there.
  useEffect(() => App.preload(), []);

  const Stack = ROOT_STACKS[mounted.stack];
  return (
    <View style={{ flex: 1 }} {...panHandlers}>
      <Stack initialScreen={mounted.initialScreen} />
      {debugVisible !== undefined && (
        <View style={[StyleSheet.absoluteFill, !debugVisible && { display: 'none' }]}>
          <Debug visible={debugVisible} toggle={toggle} />
        </View>
      )}
    </View>
  );
}
