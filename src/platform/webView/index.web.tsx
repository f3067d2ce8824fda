import { createElement, useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { FRAME_NAME } from '../webPage/frameName';
import { isHttpUrl } from './isHttpUrl';
import type { WebViewError, WebViewProps } from './types';

const FRAME = { border: 0, width: '100%', height: '100%', minHeight: 0, display: 'block' } as const;
const SANDBOX = 'allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox';

/** The window of a same-origin page. */
type PageWindow = Window & { eval(script: string): unknown };

function sameOriginWindow(frame: HTMLIFrameElement | null): PageWindow | undefined {
  try {
    return frame?.contentDocument ? (frame.contentWindow as PageWindow) : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Shows a web page in an iframe. Only same-origin pages can be given scripts, which also grants them storage access.
 * Any page can post messages to the app.
 */
export function WebView(props: WebViewProps) {
  const [attempt, setAttempt] = useState(0);
  return <Frame key={`${attempt} ${props.uri}`} {...props} retry={() => setAttempt(attempt + 1)} />;
}

function Frame(props: WebViewProps & { retry(): void }) {
  const { uri, userAgent, script, onMessage, shouldLoad, loading, renderError, testID, style, ref } = props;
  const frame = useRef<HTMLIFrameElement>(null);
  const [isLoading, setLoading] = useState(true);
  const [error, setError] = useState<WebViewError>();
  const src = isHttpUrl(uri) ? uri : 'about:blank';

  useImperativeHandle(ref, () => ({
    runScript: (text) => {
      sameOriginWindow(frame.current)?.eval(text);
    },
  }));

  // The first page reuses the blank iframe's window, so it keeps the globals that the script sets.
  const [firstScript] = useState(script);
  useLayoutEffect(() => {
    if (firstScript) sameOriginWindow(frame.current)?.eval(firstScript);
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
        src: src,
        title: testID ?? 'page',
        'data-testid': testID,
        // A frame has no user agent of its own: the page reads it from its window's name.
        name: FRAME_NAME + (userAgent ?? ''),
        sandbox: sandboxOf(src, script),
        allow: 'fullscreen; autoplay',
        style: FRAME,
        onLoad: () => {
          setLoading(false);
          const page = sameOriginWindow(frame.current);
          if (!page && isLoading && renderError) checkReachable(src).then(setError);
          if (!page || !script) return;
          page.eval(script);
          if (shouldLoad) page.addEventListener('click', (event) => interceptLink(event, shouldLoad), true);
        },
      })}
      {isLoading && loading !== undefined && <View style={StyleSheet.absoluteFill}>{loading}</View>}
      {error && <View style={StyleSheet.absoluteFill}>{renderError?.(error, props.retry)}</View>}
      {!isSameOrigin(src) && <View>{props.blankPageHint}</View>}
    </View>
  );
}

/** An iframe fires "load" for the browser's error page too, so only a request of our own can tell a failure. */
async function checkReachable(url: string): Promise<WebViewError | undefined> {
  if (!isHttpUrl(url)) return undefined;
  try {
    await fetch(url, { method: 'HEAD', mode: 'no-cors', credentials: 'omit', cache: 'no-store' });
    return undefined;
  } catch (error) {
    return { domain: 'fetch', code: 0, description: String(error) };
  }
}

const isSameOrigin = (src: string) => new URL(src).origin === location.origin;

/** Prevents navigation to a link that `shouldLoad` rejects. */
function interceptLink(event: MouseEvent, shouldLoad: (url: string) => boolean): void {
  const link = (event.target as Element).closest?.('a[href]') as HTMLAnchorElement | null;
  if (link && !shouldLoad(link.href)) event.preventDefault();
}

/** The iframe's sandbox attribute. A same-origin page with an injected script is not sandboxed. */
function sandboxOf(src: string, script?: string): string | undefined {
  if (isSameOrigin(src)) return script ? undefined : SANDBOX;
  return `${SANDBOX} allow-same-origin`;
}

const styles = StyleSheet.create({ view: { flex: 1, overflow: 'hidden' } });
