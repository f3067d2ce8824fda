/*
 * Puts a layer together with everything it needs to run over the AR camera. The long-lived parts
 * are made once and kept in state, and the AR session lasts as long as the page is mounted. The
 * same touch input is fed by TouchLayer and listed among the inputs of ViewManager, which links
 * the fingers to the runtime.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { OXLARView, OxlView } from '#/platform/ar';
import { DummySpaceCtxImplementation, ViewModes } from '#/runtime';
import { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { LayerClientWrapper } from '../harness/LayerClientWrapper';
import { NimbrelRuntimeConsumer } from '../harness/NimbrelRuntimeConsumer';
import { NimbrelRuntimeContext } from '../harness/NimbrelRuntimeContext';
import { ViewManager } from '../harness/ViewManager';
import { MockUAPI } from '../mocks/MockUAPI';
import { ARInput } from '../platform/ARInput';
import { NativeUserInput } from '../touch/NativeUserInput';
import { TouchLayer } from '../touch/TouchLayer';
import { trialLayer } from './TrialController';

/**
 * Outside the component, so that each render passes the same object.
 */
const NO_FLAGS = { getValues: () => ({}) };

/** A layer as people meet it: over the AR camera, in their hands. */
export default function LayerPage() {
  // The initializer runs on mounting and not on later renders, so the client, space and inputs
  // keep their identity and state.
  const [parts] = useState(() => {
    const touches = new NativeUserInput();
    return {
      touches,
      inputs: [touches, new ARInput(OxlView)],
      layerClient: trialLayer(),
      space: new DummySpaceCtxImplementation({ roomName: 'trial' }),
      graphQLClient: new MockUAPI().graphQLClient,
      halcyra: { client: HalcyraClient.create() },
    };
  });
  // The layer's UI is read from the harness while rendering, which React can't observe. Setting 1
  // when the client has loaded forces one more render to pick it up; setting 1 again changes
  // nothing.
  const [, redraw] = useState(0);
  useEffect(() => {
    OxlView.startARWithConfiguration();
    return () => OxlView.stopAR();
  }, []);
  // Later siblings lie on top: the camera picture, then the layer that catches touches, then the
  // layer's own UI.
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

/**
 * The UI covers the whole page, so without this it would keep touches from reaching TouchLayer
 * below it.
 */
const styles = StyleSheet.create({ throughTouches: { pointerEvents: 'none' } });
