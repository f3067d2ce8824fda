import { useImperativeHandle, useRef, useState } from 'react';
import { Platform, StyleSheet, useWindowDimensions, View } from 'react-native';
import { WebView as Native } from 'react-native-webview';
import { links } from '../links';
import { isHttpUrl } from './isHttpUrl';
import { originOf } from './originOf';
import type { WebViewProps } from './types';

/** A page that ends twice within this time would probably end again. */
const REPEATED_END_MS = 60_000;
const PROCESS_ENDED = { domain: 'process', code: 0, description: 'The system ended the page' };

/** Shows a web page and exchanges messages with it. */
export function WebView({
  uri,
  userAgent,
  script,
  onMessage,
  shouldLoad,
  loading,
  renderError,
  maxFontScale = Number.POSITIVE_INFINITY,
  scrollEnabled = true,
  testID,
  style,
  ref,
}: WebViewProps) {
  const view = useRef<Native>(null);
  const { fontScale } = useWindowDimensions();
  // Android's web view follows a link to another site if the app takes more than 250 ms to prevent that.
  const origin = originOf(uri);
  const onlyHere = (text: string) => `if (location.origin === ${JSON.stringify(origin)}) { ${text} }`;
  useImperativeHandle(ref, () => ({
    // An injected script must evaluate to a serializable value.
    runScript: (text) => view.current?.injectJavaScript(`${onlyHere(text)} true;`),
  }));
  // The native view is dead without its process, so every page after that needs a new one.
  const [viewCount, setViewCount] = useState(0);
  const [hasEnded, setEnded] = useState(false);
  const lastEnd = useRef(0);
  const onEnd = () => {
    setViewCount(viewCount + 1);
    // Systems often end the page of an app in the background. As in a browser, only a page that soon ends again is
    // reported.
    setEnded(renderError !== undefined && Date.now() - lastEnd.current < REPEATED_END_MS);
    lastEnd.current = Date.now();
  };
  /** Otherwise Android would load the page into a window that is never shown. An iPhone loads it into this view. */
  const openWindow = (url: string) => {
    // Rejects if no app can open the link.
    if (!shouldLoad || shouldLoad(url)) links.open(url).catch(() => {});
  };
  if (hasEnded) return <View style={style}>{renderError?.(PROCESS_ENDED, () => setEnded(false))}</View>;
  return (
    <Native
      key={viewCount}
      ref={view}
      source={{ uri: isHttpUrl(uri) ? uri : 'about:blank' }}
      applicationNameForUserAgent={userAgent && `- ${userAgent}`}
      injectedJavaScript={script && onlyHere(script)}
      javaScriptEnabled
      onMessage={({ nativeEvent: { url, data } }) => originOf(url) === origin && onMessage?.(data)}
      onShouldStartLoadWithRequest={shouldLoad && (({ url }) => shouldLoad(url))}
      startInLoadingState={loading !== undefined}
      renderLoading={() => <View style={StyleSheet.absoluteFill}>{loading}</View>}
      renderError={
        renderError &&
        ((domain, code, description) => (
          <>{renderError({ domain: domain ?? '', code, description }, () => view.current?.reload())}</>
        ))
      }
      onOpenWindow={
        Platform.OS === 'android' ? ({ nativeEvent }) => openWindow(nativeEvent.targetUrl) : undefined
      }
      onRenderProcessGone={onEnd}
      onContentProcessDidTerminate={onEnd}
      textZoom={Math.round(100 * Math.min(fontScale, maxFontScale))}
      scrollEnabled={scrollEnabled}
      bounces={false}
      overScrollMode="never"
      // Also after it was closed, an iPhone's web view would restore an old status bar style whenever a keyboard opens.
      autoManageStatusBarEnabled={false}
      scalesPageToFit={false}
      allowsInlineMediaPlayback
      // Android's web view would tell any page where the user is, once the app may know it.
      geolocationEnabled={false}
      testID={testID}
      style={style}
    />
  );
}
