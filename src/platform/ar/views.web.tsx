import { useEffect, useRef } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { withAr } from './web/load';

function ArView({ withCamera, style, ...rest }: ViewProps & { withCamera: boolean }) {
  const host = useRef<View>(null);
  useEffect(() => {
    const element = host.current as unknown as HTMLElement;
    let isUnmounted = false;
    let detach: (() => void) | undefined;
    withAr((ar) => {
      if (!isUnmounted) detach = ar.show(element, withCamera);
    });
    return () => {
      isUnmounted = true;
      detach?.();
    };
  }, [withCamera]);
  return <View ref={host} style={[styles.view, style]} {...rest} />;
}

const styles = StyleSheet.create({ view: { backgroundColor: '#101014', overflow: 'hidden' } });

/** The AR camera feed with the scenes rendered over it. */
export function OXLARView(props: ViewProps) {
  return <ArView {...props} withCamera />;
}

/** The scenes without the camera feed. */
export function OXLSCNView(props: ViewProps) {
  return <ArView {...props} withCamera={false} />;
}
