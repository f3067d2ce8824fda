import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { RawLayerClientWrapper } from '#/app/layers/RawLayerClientWrapper';
import { createLayerClient } from '#/host/harness/createLayerClient';
import { NimbrelRuntimeConsumer } from '#/host/harness/NimbrelRuntimeConsumer';
import { ViewManager } from '#/host/harness/ViewManager';
import { ARInput } from '#/host/platform/ARInput';
import { NativeUserInput } from '#/host/touch/NativeUserInput';
import { TouchLayer } from '#/host/touch/TouchLayer';
import { OxlView } from '#/platform/ar';
import { DummySpaceCtxImplementation, ViewModes } from '#/runtime';
import { spaceLogLayer } from './SpaceLogController';

interface Props {
  /** Whether to show the guidance. */
  isGuiding: boolean;
}

/** Runs the capture layer over the camera image. */
export const CaptureLayer = memo(function CaptureLayer({ isGuiding }: Props) {
  const [, rerender] = useState(false);
  const [setup] = useState(() => {
    const touches = new NativeUserInput();
    return {
      touches,
      inputs: [touches, new ARInput(OxlView)],
      layerClient: createLayerClient(spaceLogLayer),
      space: new DummySpaceCtxImplementation(),
    };
  });
  return (
    <NimbrelRuntimeConsumer>
      {(runtime) =>
        runtime && (
          <ViewManager runtime={runtime} mode={ViewModes.AR} inputs={setup.inputs}>
            <TouchLayer input={setup.touches} />
            <RawLayerClientWrapper
              layerClientHarness={runtime.layerClientHarness}
              layerClient={setup.layerClient}
              spaceInterface={setup.space}
              active
              onClientLoaded={() => rerender(true)}
            />
            {isGuiding && <View style={styles.overlay}>{runtime.layerClientHarness._layerUI}</View>}
          </ViewManager>
        )
      }
    </NimbrelRuntimeConsumer>
  );
});

const styles = StyleSheet.create({ overlay: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' } });
