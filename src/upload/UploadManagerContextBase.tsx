import { type ReactNode, useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { ChannelLogger } from '#/runtime/logging/log';
import type { MappingState } from './ARContext';
import { type CaptureSessionInputs, CaptureSessionStore } from './CaptureSessionStore';
import { UploadManagerContext } from './UploadManagerContext';

const log = new ChannelLogger('Upload');

export interface UploadManagerProps extends CaptureSessionInputs {
  mappingState: MappingState | null;
  children?: ReactNode;
}

/** Keeps the captures of this device for as long as somebody is signed in. */
export function UploadManagerContextBase({ mappingState, children, ...inputs }: UploadManagerProps) {
  const latest = useRef(inputs);
  latest.current = inputs;
  const [store] = useState(
    () =>
      new CaptureSessionStore({
        ...inputs,
        beginVideoMapping: (video, sensors) => latest.current.beginVideoMapping(video, sensors),
        endVideoMapping: () => latest.current.endVideoMapping(),
      }),
  );
  useEffect(() => {
    store._initialize().catch((error) => log.error('Could not find earlier captures', error));
  }, [store]);
  useEffect(() => store.noteMapping(mappingState), [store, mappingState]);

  const sessions = useSyncExternalStore(store.onChange, store.getSessions, store.getSessions);
  const value = useMemo(() => {
    const { beginMapping, endMapping, updateSpaceCreationState, getSpaceCreationState } = store;
    const { deleteSession, resetSession, findIdentifierForSessionID } = store;
    return {
      sessions,
      beginMapping,
      endMapping,
      updateSpaceCreationState,
      getSpaceCreationState,
      deleteSession,
      resetSession,
      findIdentifierForSessionID,
    };
  }, [store, sessions]);
  return <UploadManagerContext value={value}>{children}</UploadManagerContext>;
}
