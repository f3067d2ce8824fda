/*
 * Renders an empty square that keeps siblings apart; because of the `||`, a size of 0 or undefined
 * gives the default side, twice Constants.margins.
 */
import { memo } from 'react';
import { Constants } from './Constants';
import { KzView, type KzViewProps } from './KzView';

export interface SpacerProps extends Pick<KzViewProps, 'pointerEvents' | 'stopEventPropagation'> {
  size?: number;
}

export const Spacer = memo(function Spacer({ size, pointerEvents, stopEventPropagation }: SpacerProps) {
  const side = size || 2 * Constants.margins;
  return (
    <KzView
      pointerEvents={pointerEvents}
      stopEventPropagation={stopEventPropagation}
      style={{ width: side, height: side }}
    />
  );
});
