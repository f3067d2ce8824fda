import { memo, type Ref } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { STOP_PROPAGATION } from './stopPropagation';

export interface KzViewProps extends Omit<ViewProps, 'pointerEvents'> {
  ref?: Ref<View>;
  /** Stops events on this view from propagating to its ancestors. */
  stopEventPropagation?: boolean;
  /** Defaults to "box-none": only children receive touches. */
  pointerEvents?: ViewProps['pointerEvents'] | null | '';
}

const touches = StyleSheet.create({
  auto: { pointerEvents: 'auto' },
  none: { pointerEvents: 'none' },
  'box-none': { pointerEvents: 'box-none' },
  'box-only': { pointerEvents: 'box-only' },
});

export const KzView = memo(function KzView({
  stopEventPropagation = false,
  pointerEvents,
  style,
  ...other
}: KzViewProps) {
  return (
    <View
      role="presentation"
      {...(stopEventPropagation && STOP_PROPAGATION)}
      {...other}
      style={[touches[pointerEvents || 'box-none'], style]}
    />
  );
});
