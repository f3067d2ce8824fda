import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import { NetworkStateTracker } from '#/app/diagnostics/NetworkStateTracker';
import { RawLayerClientWrapper } from '#/app/layers/RawLayerClientWrapper';
import { saveLayer } from '#/app/layers/saveLayer';
import type { FlagValues } from '#/core/flags/flagSet';
import { messageOf } from '#/core/messageOf';
import type { RequestError } from '#/data/client/errors';
import { SpaceByIDForLocalization } from '#/data/documents/spaces';
import { useSpaceByID } from '#/data/spaces/spaceQueries';
import type { SpaceMinWithMap } from '#/data/types';
import type { LayerClientHarness } from '#/host/harness/LayerClientHarness';
import { pauseAfter } from '#/loading/keepLoading';
import { alerts } from '#/platform/alerts';
import {
  type CheckpointResult,
  HardwareInputs,
  LayerSimulator,
  SpaceCtxImplementation,
  type UserConfig,
} from '#/runtime';
import { log } from '#/runtime/logging/log';
import { Colors } from '#/ui/appKit/Colors';
import { getSafeAreaViewInset } from '#/ui/appKit/getSafeAreaViewInset';
import { useWindowSize } from '#/ui/appKit/useWindowSize';
import { useStableCallback } from '#/ui/useStableCallback';
import { AnchorLocalizationHelper } from '../localization/AnchorLocalizationHelper';
import type { TrackingSession } from '../localization/localizationTypes';
import { SimpleLocalizationHelper } from '../localization/SimpleLocalizationHelper';
import { StatusLabel } from '../localization/StatusLabel';
import { describeSpace } from '../mapData/describeSpace';
import { HalcyraMapDataService } from '../mapData/HalcyraMapDataService';
import type { NimbrelBackend } from '../NimbrelBackend';

export interface SpaceBrowserTabHandle {
  /** Saves what the user has edited. Returns undefined if the user cannot edit the space. */
  saveEdits(): Promise<CheckpointResult> | undefined;
}

interface Props {
  userConfig: UserConfig;
  /** Must not change. */
  anchor: string;
  layerName: string;
  spaceID: string;
  settings: FlagValues;
  nimbrelBackend: NimbrelBackend;
  layerClientHarness: LayerClientHarness;
  arSession: TrackingSession;
  /** Called the first time that the anchor is localized. */
  onLocalized?(): void;
  ref?: Ref<SpaceBrowserTabHandle>;
}

const errorText = (error: NonNullable<RequestError>) =>
  Array.isArray(error) ? error.map(({ message }) => message).join(', ') : messageOf(error);

/** Shown while the room or the space cannot be reached yet. */
const connectingLabel = <StatusLabel text="Connecting…" />;

/** Fetches a space, and runs its layer while the device is localized in it. */
export function RawSpaceBrowserTab(props: Props) {
  const [anchor] = useState(props.anchor);
  if (anchor !== props.anchor) throw new Error('Cant dynamically change anchor.');

  const fetched = useSpaceByID({ spaceID: props.spaceID, query: SpaceByIDForLocalization });
  // Keep the first response: a later change to the space must not restart the layer.
  const [result, setResult] = useState<typeof fetched>();
  if (!result && !fetched.loading && !fetched.hasNoResponse) setResult(fetched);

  useEffect(() => {
    if (result?.error) alerts.show(`Error joining space: ${errorText(result.error)}`);
    else if (result && !result.space?.mapID) alerts.show('Error fetching map data');
  }, [result]);

  if (!result)
    return (
      <>
        <ActivityIndicator aria-label="Loading" size="large" color={Colors.White} style={styles.spinner} />
        {fetched.hasNoResponse && connectingLabel}
      </>
    );
  if (result.error || !result.space?.mapID) return null;
  return <LocalizedLayer {...props} space={result.space} mapID={result.space.mapID} />;
}

function LocalizedLayer(props: Props & { space: SpaceMinWithMap; mapID: string }) {
  const { anchor, layerName, space, settings, nimbrelBackend, layerClientHarness, arSession } = props;
  const [isLocalized, setIsLocalized] = useState(false);
  const hasLocalized = useRef(false);
  const createLayerClient = () =>
    nimbrelBackend.createLayerClient(nimbrelBackend.layerModule(layerName), {
      bottomSafeAreaInset: getSafeAreaViewInset('bottom', false),
    });
  const [{ spaceCtx, anchorPreviews }] = useState(() => ({
    spaceCtx: new SpaceCtxImplementation(
      describeSpace(space, layerName),
      new HalcyraMapDataService(props.mapID),
      true,
    ),
    anchorPreviews: (space.map?.anchorPreviews.edges ?? []).map(({ node }) => ({
      mapID: anchor,
      anchorID: node.anchorID,
      url: node.preview,
    })),
  }));
  // Each attempt has a client of its own, since a failed one may have been mounted in part.
  const [{ failures, layerClient }, setAttempt] = useState(() => ({
    failures: 0,
    layerClient: createLayerClient(),
  }));
  const { controller } = layerClient;
  const [isConnected, setIsConnected] = useState(false);
  const { width, height } = useWindowSize();

  useEffect(() => {
    // Not through the harness, which does not pass inputs on to a paused layer.
    if (isConnected) layerClientHarness.emitter().emit(HardwareInputs.CANVAS_UPDATED, { width, height });
  }, [isConnected, layerClientHarness, width, height]);

  useImperativeHandle(props.ref, () => ({
    saveEdits: () =>
      layerClientHarness.uapi()?.layerSettings.canEdit
        ? saveLayer(layerClientHarness, () => controller.saveEdits?.())
        : undefined,
  }));

  const setLocalized = useStableCallback((value: boolean) => {
    setIsLocalized(value);
    if (!value || hasLocalized.current) return;
    hasLocalized.current = true;
    log.debug('on localized called!');
    props.onLocalized?.();
  });

  function onClientLoaded() {
    const simulator = controller.simulator();
    // The room or its scene could not be reached.
    const hasFailed = layerName !== '' && !simulator;
    setIsConnected(!hasFailed);
    if (hasFailed) {
      const retry = () => setAttempt({ failures: failures + 1, layerClient: createLayerClient() });
      setTimeout(retry, pauseAfter(failures + 1));
    }
    if (settings.advancedMode && simulator instanceof LayerSimulator)
      simulator.setDebugEmitter(NetworkStateTracker.emitter);
  }

  const layer = (
    <RawLayerClientWrapper
      key={failures}
      layerClientHarness={layerClientHarness}
      layerClient={layerClient}
      spaceInterface={spaceCtx}
      userConfig={props.userConfig}
      active={isLocalized}
      onClientLoaded={onClientLoaded}
    />
  );

  // Read once: switching helpers would remount the layer.
  const [usesPreviews] = useState(settings.enableAnchorPreview);
  if (usesPreviews) {
    return (
      <>
        <AnchorLocalizationHelper
          mapID={anchor}
          arSession={arSession}
          setIsLocalized={setLocalized}
          anchorPreviews={anchorPreviews}
        />
        {layer}
      </>
    );
  }
  return (
    <SimpleLocalizationHelper
      anchor={anchor}
      arSession={arSession}
      setLocalized={setLocalized}
      showLocalizationCheat={settings.advancedMode}
      useFaissLocalizer={settings.enableFaissLocalizer}
    >
      {layer}
      {!isLocalized && <StatusLabel text="Localizing..." />}
      {isLocalized && !isConnected && connectingLabel}
    </SimpleLocalizationHelper>
  );
}

const styles = StyleSheet.create({ spinner: { ...StyleSheet.absoluteFill, pointerEvents: 'none' } });
