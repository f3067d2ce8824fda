import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { RetryButton } from '#/app/webview/RetryButton';
import { buildUserAgent } from '#/app/webview/userAgent';
import { WebViewInjector } from '#/app/webview/WebViewInjector';
import type { Config } from '#/core/config/ConfigContext';
import type { FlagValues } from '#/core/flags/flagSet';
import type { Analytics } from '#/core/types/Analytics';
import type { DeviceInfo } from '#/core/types/DeviceInfo';
import type { SpaceMin } from '#/data/types';
import { links } from '#/platform/links';
import { WebView } from '#/platform/webView';
import type { WebViewError, WebViewHandle } from '#/platform/webView/types';
import type { CheckpointResult } from '#/runtime';
import { HalcyraClient } from '#/runtime/http/HalcyraClient';
import type { InputEmitter } from '#/runtime/input/InputEmitter';
import { ChannelLogger } from '#/runtime/logging/log';
import { Colors } from '#/ui/appKit/Colors';
import { getSafeAreaViewInset } from '#/ui/appKit/getSafeAreaViewInset';
import { Text } from '#/ui/appKit/Text';
import { KeyboardSpacer } from '#/ui/panelKit/KeyboardSpacer';
import { MAX_COMPACT_SCALE } from '#/ui/textSize';
import { useStableCallback } from '#/ui/useStableCallback';
import { EXPLORE_ATTACHMENTS_GLOBAL } from '../mapData/attachmentNames';
import { connectPage, handlePageMessage } from './pageEvents';
import { classifyLoad, getViewerTarget } from './viewerUrls';

const log = new ChannelLogger('webview');

export interface WebSpaceViewProps {
  analytics: Analytics;
  config: Pick<Config, 'webSpaceViewUrl' | 'internalWebSpaceViewUrl'>;
  userID: string;
  space: SpaceMin;
  emitter: InputEmitter;
  deviceInfo?: Pick<DeviceInfo, 'userAgent' | 'bundleID' | 'version' | 'buildNumber' | 'OS'>;
  layerName?: string;
  authToken: string | null;
  flags: FlagValues;
  externalUrlVisited(url: string): void;
  makeRepublishableCb(creatorID: string | undefined): void;
  checkpointSavedCb(result: CheckpointResult): void;
  /** Called whenever a page has loaded, also after a reload. */
  pageLoadedCb?(): void;
  spaceCreatorId: string | undefined;
  /** Another viewer to load, given by a link. */
  baseUrl?: string;
  editMode: boolean;
}

/** Shows the space viewer page in a web view, and bridges it to the screen's emitter. */
export function WebSpaceView(props: WebSpaceViewProps) {
  const [injector] = useState(() => new WebViewInjector());
  return <RawWebSpaceView {...props} injector={injector} />;
}

/** @public */
export function RawWebSpaceView(props: WebSpaceViewProps & { injector: WebViewInjector }) {
  const { injector, analytics, space, emitter, deviceInfo, authToken, flags, spaceCreatorId } = props;
  const webView = useRef<WebViewHandle>(null);
  const runScript = useStableCallback((script: string) => webView.current?.runScript(script));
  const [bottomSafeAreaInset] = useState(() => getSafeAreaViewInset('bottom', false));
  const [mapID] = useState(space.mapID);
  const [target] = useState(() => {
    const { useInternalWebView } = flags;
    const viewer = getViewerTarget({ ...props, useInternalWebView, spaceID: space.id });
    log.info(`WebSpaceView URL: ${viewer.url}`);
    return viewer;
  });

  if (target.isTrusted) injector.set('Authorization', authToken);
  injector.set('FeatureFlags', flags);
  injector.set('LayerSettings', {
    editMode: props.editMode,
    isOwnSpace: props.userID === spaceCreatorId,
    bottomSafeAreaInset,
    ignoreCropSavePolling: true,
  });
  if (deviceInfo) {
    injector.set('clientBundleId', deviceInfo.bundleID);
    injector.set('clientVersion', deviceInfo.version);
    injector.set('clientBuild', deviceInfo.buildNumber);
    injector.set('clientOS', deviceInfo.OS);
  }
  injector.set('currentSpace', space);

  const onRepublishable = () => props.makeRepublishableCb(spaceCreatorId);
  const bridge = injector.getWebViewProps(
    (message) => handlePageMessage(message, { analytics, emitter, onRepublishable }),
    buildUserAgent(deviceInfo?.userAgent ?? null),
  );

  const onPageLoaded = useStableCallback(() => props.pageLoadedCb?.());
  useEffect(() => {
    injector.onWebViewLoad(onPageLoaded);
    return () => injector.offWebViewLoad(onPageLoaded);
  }, [injector, onPageLoaded]);

  const onCheckpointSaved = useStableCallback(props.checkpointSavedCb);
  useEffect(
    () => connectPage(emitter, runScript, onCheckpointSaved),
    [emitter, runScript, onCheckpointSaved],
  );

  useEffect(() => {
    if (!mapID) return;
    HalcyraClient.getSingleton()
      ?.getExploreAttachments(mapID)
      .then((attachments) =>
        runScript(`window.${EXPLORE_ATTACHMENTS_GLOBAL} = ${JSON.stringify(attachments)};`),
      )
      // The page then fetches them itself.
      .catch((error) => log.warn('Failed to pass the map attachments to the page', error));
  }, [mapID, runScript]);

  const injectedToken = useRef(authToken);
  useEffect(() => {
    if (injectedToken.current === authToken) return;
    injectedToken.current = authToken;
    runScript(bridge.script);
  }, [authToken, bridge.script, runScript]);

  const shouldLoad = useStableCallback((url: string) => {
    const verdict = classifyLoad(url, target);
    if (verdict === 'external') props.externalUrlVisited(url);
    if (verdict === 'system') links.open(url).catch((error) => log.warn('No app could open a link', error));
    return verdict === 'allow';
  });

  return (
    <View style={styles.view}>
      <WebView
        {...bridge}
        ref={webView}
        uri={target.url}
        testID="web_space_view"
        maxFontScale={MAX_COMPACT_SCALE}
        scrollEnabled={false}
        shouldLoad={shouldLoad}
        loading={
          <View style={styles.filler}>
            <ActivityIndicator aria-label="Loading" size="large" color={Colors.White} />
          </View>
        }
        renderError={(error, retry) => (
          <LoadError error={flags.verboseLogs ? error : undefined} retry={retry} />
        )}
        style={styles.view}
      />
      <KeyboardSpacer />
    </View>
  );
}

/** Covers the web view if the page, or what it needs, could not be loaded. */
export function LoadError({ error, retry }: { error?: WebViewError; retry(): void }) {
  const lines = ["We couldn't access this space!", 'Please check your network connection.'];
  if (error) lines.push('', `(${error.domain} ${error.code}:`, `${error.description})`);
  return (
    <View style={styles.filler}>
      <Text size={16} lineHeight={24} color={Colors.White} textAlign="center">
        {lines.join('\n')}
      </Text>
      <RetryButton color={Colors.White} onPress={retry} />
    </View>
  );
}

const styles = StyleSheet.create({
  view: { flex: 1, backgroundColor: Colors.BlackTrue },
  filler: {
    ...StyleSheet.absoluteFill,
    padding: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.BlackTrue,
  },
});
