import { createElement, useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { FRAME_NAME } from '../webPage/frameName';
import { isWebAddress } from './isWebAddress';
import type { WebViewProps } from './types';

const FRAME = { border: 0, width: '100%', height: '100%', display: 'block' } as const;
const MAY = 'allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox';

/** A page's window, as far as a page of the app's own address lets us in. */
type PageWindow = Window & { eval(script: string): unknown };

function own(frame: HTMLIFrameElement | null): PageWindow | undefined {
  try {
    return frame?.contentDocument ? (frame.contentWindow as PageWindow) : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Shows a page of the web in a frame. Only a page of the app's own address can be given scripts; it may then
 * also use what it keeps in the browser. Any page can post messages to the app.
 */
export function WebView({ uri, userAgent, script, onMessage, loading, testID, style, ref }: WebViewProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [isLoading, setLoading] = useState(true);
  const address = isWebAddress(uri) ? uri : 'about:blank';

  useImperativeHandle(ref, () => ({
    runScript: (text) => {
      own(frame.current)?.eval(text);
    },
  }));

  // The first page takes over the window of the empty frame, and with it the values that the script sets.
  const [firstScript] = useState(script);
  useLayoutEffect(() => {
    if (firstScript) own(frame.current)?.eval(firstScript);
  }, [firstScript]);

  useEffect(() => {
    const receive = ({ source, data }: MessageEvent) => {
      if (source === frame.current?.contentWindow && typeof data === 'string') onMessage?.(data);
    };
    addEventListener('message', receive);
    return () => removeEventListener('message', receive);
  }, [onMessage]);

  return (
    <View style={[styles.view, style]}>
      {createElement('iframe', {
        ref: frame,
        src: address,
        title: testID ?? 'page',
        'data-testid': testID,
        // A frame has no user agent of its own: the page reads it from its window's name.
        name: FRAME_NAME + (userAgent ?? ''),
        sandbox: script || !isOwnAddress(address) ? `${MAY} allow-same-origin` : MAY,
        allow: 'fullscreen; autoplay; accelerometer; gyroscope; camera',
        style: FRAME,
        onLoad: () => {
          setLoading(false);
          if (script) own(frame.current)?.eval(script);
        },
      })}
      {isLoading && loading !== undefined && <View style={StyleSheet.absoluteFill}>{loading}</View>}
    </View>
  );
}

const isOwnAddress = (uri: string) => new URL(uri, location.href).origin === location.origin;

const styles = StyleSheet.create({ view: { flex: 1, overflow: 'hidden' } });
