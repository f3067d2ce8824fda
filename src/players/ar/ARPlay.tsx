import { memo, type Ref, useContext, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AuthContext } from '#/app/contexts/AuthContext';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { AnalyticsTracker } from '#/app/services/AnalyticsTracker';
import type { ARSession } from '#/capture/ARSession';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { NimbrelRuntimeConsumer } from '#/host/harness/NimbrelRuntimeConsumer';
import { ViewManager } from '#/host/harness/ViewManager';
import { ARInput } from '#/host/platform/ARInput';
import { NativeUserInput } from '#/host/touch/NativeUserInput';
import { TouchLayer } from '#/host/touch/TouchLayer';
import { OXLARView, OxlView } from '#/platform/ar';
import { ViewModes } from '#/runtime';
import { TarsenAnalyticsHelper } from '#/upload/TarsenAnalyticsHelper';
import { NimbrelBackend } from '../NimbrelBackend';
import { LayerUIWrapper } from './LayerUIWrapper';
import { NimbrelDebug } from './NimbrelDebug';
import { RawSpaceBrowserTab, type SpaceBrowserTabHandle } from './SpaceBrowserTab';

interface Props {
  layerName: string;
  anchor: string;
  spaceID: string;
  tabRef: Ref<SpaceBrowserTabHandle>;
}

const ARScreen = () => <OXLARView style={StyleSheet.absoluteFill} />;

/** Hosts a space's layer in the app's runtime, with touch and camera input. */
export const ARPlay = memo(function ARPlay({ tabRef, ...target }: Props) {
  const { settings } = useContext(FlagsContext);
  const { id, username } = useContext(LoggedInContext);
  const { userGroups } = useContext(AuthContext);
  const userConfig = useMemo(
    () => ({ id: id || null, userName: username, groups: userGroups }),
    [id, username, userGroups],
  );
  const [{ nimbrelBackend, touches, inputs }] = useState(() => {
    const touches = new NativeUserInput();
    return { nimbrelBackend: new NimbrelBackend(), touches, inputs: [touches, new ARInput(OxlView)] };
  });

  return (
    <>
      <AnalyticsTracker screenName="ARBrowserScreen" />
      <NimbrelRuntimeConsumer>
        {(runtime) =>
          runtime && (
            <ViewManager runtime={runtime} mode={ViewModes.AR} inputs={inputs}>
              <ARScreen />
              <TouchLayer input={touches} />
              <View style={styles.panel}>
                {settings.arDebugMode && (
                  <NimbrelDebug
                    gameLoopManager={runtime.gameLoopManager}
                    layerClientHarness={runtime.layerClientHarness}
                  />
                )}
                <LayerUIWrapper layerClientHarness={runtime.layerClientHarness} />
                <RawSpaceBrowserTab
                  {...target}
                  ref={tabRef}
                  userConfig={userConfig}
                  settings={settings}
                  nimbrelBackend={nimbrelBackend}
                  layerClientHarness={runtime.layerClientHarness}
                  arSession={runtime.runtimeContext.ar._arSession as ARSession}
                />
              </View>
            </ViewManager>
          )
        }
      </NimbrelRuntimeConsumer>
      <TarsenAnalyticsHelper />
    </>
  );
});

const styles = StyleSheet.create({ panel: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' } });
