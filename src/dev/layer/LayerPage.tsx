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
  const [parts] = useState(() => {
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
  const [, redraw] = useState(0);
  useEffect(() => {
    OxlView.startARWithConfiguration();
    return () => OxlView.stopAR();
  }, []);
  return (
    <NimbrelRuntimeContext
      arSession={null}
      graphQLClient={parts.graphQLClient}
      halcyra={parts.halcyra}
      analytics={{ logEvent() {} }}
    >
      <OXLARView style={StyleSheet.absoluteFill} />
      <TouchLayer input={parts.touches} />
      <NimbrelRuntimeConsumer>
        {(runtime) =>
          runtime && (
            <ViewManager runtime={runtime} mode={ViewModes.AR} inputs={parts.inputs}>
              <LayerClientWrapper
                layerClientHarness={runtime.layerClientHarness}
                layerClient={parts.layerClient}
                spaceInterface={parts.space}
                flagsManager={NO_FLAGS}
                active
                onClientLoaded={() => redraw(1)}
              />
              <View style={[StyleSheet.absoluteFill, styles.throughTouches]}>
                {runtime.layerClientHarness._layerUI}
              </View>
            </ViewManager>
          )
        }
      </NimbrelRuntimeConsumer>
    </NimbrelRuntimeContext>
  );
}

const styles = StyleSheet.create({ throughTouches: { pointerEvents: 'none' } });
