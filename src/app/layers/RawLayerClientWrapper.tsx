import { useContext } from 'react';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { LayerClientWrapper, type LayerClientWrapperProps } from '#/host/harness/LayerClientWrapper';
import { EmitterContext } from './EmitterContext';

/** Keeps a layer mounted while it is rendered, with the app's flags and the screen's emitter. */
export function RawLayerClientWrapper(props: Omit<LayerClientWrapperProps, 'flagsManager' | 'emitter'>) {
  const { manager } = useContext(FlagsContext);
  return <LayerClientWrapper {...props} flagsManager={manager} emitter={useContext(EmitterContext)} />;
}
