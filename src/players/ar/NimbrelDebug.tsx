import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { GameLoopManager } from '#/host/harness/GameLoopManager';
import type { LayerClientHarness } from '#/host/harness/LayerClientHarness';
import { HardwareInputs, type Input, type InputEmitter } from '#/runtime';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';

const WINDOW_MS = 1000;
const MEASURED_INPUTS = [HardwareInputs.VIEWPORT_UPDATED];

/** Measures how often an input is emitted. */
class InputDebugger {
  /** The count of the last complete second. */
  fps = 0;
  readonly unmount: () => void;

  constructor(
    readonly input: Input,
    emitter: InputEmitter,
  ) {
    let count = 0;
    const listener = emitter.on(input, () => count++);
    const timer = setInterval(() => {
      this.fps = count;
      count = 0;
    }, WINDOW_MS);
    this.unmount = () => {
      emitter.remove(input, listener);
      clearInterval(timer);
    };
  }
}

interface Props {
  gameLoopManager: GameLoopManager;
  layerClientHarness: LayerClientHarness;
}

/** Shows the frame loop's step rate, the input rates and the dropped frames. */
export function NimbrelDebug({ gameLoopManager: loop, layerClientHarness: harness }: Props) {
  const [stats, setStats] = useState({ stepRate: 0, inputRates: {}, droppedFrames: loop.numDroppedFrames });

  useEffect(() => {
    const debuggers = MEASURED_INPUTS.map((input) => new InputDebugger(input, harness.runtimeEmitter()));
    let previousSteps = loop.numSteps;
    const timer = setInterval(() => {
      setStats({
        stepRate: loop.numSteps - previousSteps,
        inputRates: Object.fromEntries(debuggers.map(({ input, fps }) => [input, fps])),
        droppedFrames: loop.numDroppedFrames,
      });
      previousSteps = loop.numSteps;
    }, WINDOW_MS);
    return () => {
      clearInterval(timer);
      for (const { unmount } of debuggers) unmount();
    };
  }, [loop, harness]);

  const blocks = [
    `Nimbrel fps: ${stats.stepRate}`,
    JSON.stringify(stats.inputRates, null, 2),
    `num dropped frames: ${stats.droppedFrames}`,
  ];
  return (
    <View style={styles.panel}>
      <Text size={12} lineHeight={16} color={Colors.White}>
        {blocks.join('\n\n')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    top: 104,
    left: 24,
    padding: 12,
    borderRadius: 8,
    backgroundColor: '#00000080',
    pointerEvents: 'none',
  },
});
