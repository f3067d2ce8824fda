import { useContext } from 'react';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { LayerClientWrapper, type LayerClientWrapperProps } from '#/host/harness/LayerClientWrapper';
import { EmitterContext } from '../legacy/EmitterContext';

/** Keeps a layer mounted as long as it is shown, with the app's flags and the emitter of its screen. */
export function RawLayerClientWrapper(props: Omit<LayerClientWrapperProps, 'flagsManager' | 'emitter'>) {
  const { manager } = useContext(FlagsContext);
  return <LayerClientWrapper {...props} flagsManager={manager} emitter={useContext(EmitterContext)} />;
}
