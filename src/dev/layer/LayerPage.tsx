/*
 * Stacks the AR view, a touch layer and the demo layer's own UI, and connects them through one set
 * of dependencies that lasts as long as the page. Touches and AR input both reach the layer
 * through the view manager. The layer is rendered only once the consumer supplies a runtime. The
 * AR session starts when the page mounts and stops when it unmounts.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { LayerClientWrapper } from '#/host/harness/LayerClientWrapper';
import { NimbrelRuntimeConsumer } from '#/host/harness/NimbrelRuntimeConsumer';
import { NimbrelRuntimeContext } from '#/host/harness/NimbrelRuntimeContext';
import { ViewManager } from '#/host/harness/ViewManager';
import { MockUAPI } from '#/host/mocks/MockUAPI';
import { ARInput } from '#/host/platform/ARInput';
import { NativeUserInput } from '#/host/touch/NativeUserInput';
import { TouchLayer } from '#/host/touch/TouchLayer';
import { OXLARView, OxlView } from '#/platform/ar';
import { DummySpaceCtxImplementation, ViewModes } from '#/runtime';
import { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { demoLayer } from './DemoController';

const NO_FLAGS = { getValues: () => ({}) };

/** Runs a demo layer over the AR camera. */
export default function LayerPage() {
  // The initializer runs on mount and not on re-render. The touch layer and the inputs list must
  // hold the same touches object, otherwise touches would not arrive at the view manager.
  const [deps] = useState(() => {
    const touches = new NativeUserInput();
    return {
      touches,
      inputs: [touches, new ARInput(OxlView)],
      layerClient: demoLayer(),
      space: new DummySpaceCtxImplementation({ roomName: 'demo' }),
      graphQLClient: new MockUAPI().graphQLClient,
      halcyra: { client: HalcyraClient.create() },
    };
  });
  // The layer UI is read from a plain property of the harness, which React does not observe. Going
  // from 0 to 1 when the client has loaded makes the page render again and pick it up.
  const [, forceRender] = useState(0);
  useEffect(() => {
    OxlView.startARWithConfiguration();
    return () => OxlView.stopAR();
  }, []);
  return (
    <NimbrelRuntimeContext
      arSession={null}
      graphQLClient={deps.graphQLClient}
      halcyra={deps.halcyra}
      analytics={{ logEvent() {} }}
    >
      <OXLARView style={StyleSheet.absoluteFill} />
      <TouchLayer input={deps.touches} />
      <NimbrelRuntimeConsumer>
        {(runtime) =>
          runtime && (
            <ViewManager runtime={runtime} mode={ViewModes.AR} inputs={deps.inputs}>
              <LayerClientWrapper
                layerClientHarness={runtime.layerClientHarness}
                layerClient={deps.layerClient}
                spaceInterface={deps.space}
                flagsManager={NO_FLAGS}
                active
                onClientLoaded={() => forceRender(1)}
              />
              <View style={[StyleSheet.absoluteFill, styles.passThrough]}>
                {runtime.layerClientHarness._layerUI}
              </View>
            </ViewManager>
          )
        }
      </NimbrelRuntimeConsumer>
    </NimbrelRuntimeContext>
  );
}

/**
 * The UI covers the whole screen above the touch layer, so it must let touches through or nothing
 * could be dragged.
 */
const styles = StyleSheet.create({ passThrough: { pointerEvents: 'none' } });
