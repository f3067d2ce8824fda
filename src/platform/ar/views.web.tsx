import { useEffect, useRef } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { type Ar, withAr } from './web/load';

interface HostProps extends ViewProps {
  /** Attaches a view of the AR module to the element, and returns a detach function. Must not change. */
  attach: (ar: Ar, element: HTMLElement) => () => void;
}

function Host({ attach, ...rest }: HostProps) {
  const host = useRef<View>(null);
  useEffect(() => {
    const element = host.current as unknown as HTMLElement;
    let isUnmounted = false;
    let detach: (() => void) | undefined;
    withAr((ar) => {
      if (!isUnmounted) detach = attach(ar, element);
    });
    return () => {
      isUnmounted = true;
      detach?.();
    };
  }, [attach]);
  return <View ref={host} {...rest} />;
}

const styles = StyleSheet.create({ view: { backgroundColor: '#101014', overflow: 'hidden' } });

const showWithCamera: HostProps['attach'] = (ar, element) => ar.show(element, true);
const showWithoutCamera: HostProps['attach'] = (ar, element) => ar.show(element, false);
const showMinimap: HostProps['attach'] = (ar, element) => ar.showMinimap(element);

/** The AR camera feed with the scenes rendered over it. */
export function OXLARView({ style, ...rest }: ViewProps) {
  return <Host {...rest} attach={showWithCamera} style={[styles.view, style]} />;
}

/** The scenes without the camera feed. */
export function OXLSCNView({ style, ...rest }: ViewProps) {
  return <Host {...rest} attach={showWithoutCamera} style={[styles.view, style]} />;
}

/** A 3D map of what the current recording has covered, and of the camera's path. */
export function OXLMinimapView(props: ViewProps) {
  return <Host {...props} attach={showMinimap} />;
}
