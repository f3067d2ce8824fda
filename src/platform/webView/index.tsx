import { useImperativeHandle, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { WebView as Native } from 'react-native-webview';
import { isHttpUrl } from './isHttpUrl';
import type { WebViewProps } from './types';

/** Shows a web page and exchanges messages with it. */
export function WebView({
  uri,
  userAgent,
  script,
  onMessage,
  shouldLoad,
  loading,
  renderError,
  scrollEnabled = true,
  testID,
  style,
  ref,
}: WebViewProps) {
  const view = useRef<Native>(null);
  useImperativeHandle(ref, () => ({
    // An injected script must evaluate to a serializable value.
    runScript: (text) => view.current?.injectJavaScript(`${text}; true;`),
  }));
  return (
    <Native
      ref={view}
      source={{ uri: isHttpUrl(uri) ? uri : 'about:blank' }}
      userAgent={userAgent}
      injectedJavaScript={script}
      javaScriptEnabled
      onMessage={({ nativeEvent }) => onMessage?.(nativeEvent.data)}
      onShouldStartLoadWithRequest={shouldLoad && (({ url }) => shouldLoad(url))}
      startInLoadingState={loading !== undefined}
      renderLoading={() => <View style={StyleSheet.absoluteFill}>{loading}</View>}
      renderError={
        renderError &&
        ((domain, code, description) => (
          <>{renderError({ domain: domain ?? '', code, description }, () => view.current?.reload())}</>
        ))
      }
      scrollEnabled={scrollEnabled}
      bounces={false}
      scalesPageToFit={false}
      allowsInlineMediaPlayback
      testID={testID}
      style={style}
    />
  );
}
