import { type ReactNode, useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import type { MappingState } from '#/app/contexts/ARContext';
import { UploadManagerContext } from '#/app/contexts/UploadManagerContext';
import type { ArEmitter } from '#/platform/ar/types';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { ChannelLogger } from '#/runtime/logging/log';
import { type CaptureSessionInputs, CaptureSessionStore } from './CaptureSessionStore';
import { UploadManager } from './UploadManager';
import { type UploadInputs, UploadPipeline } from './UploadPipeline';

const log = new ChannelLogger('Upload');

export interface UploadManagerProps extends CaptureSessionInputs, UploadInputs {
  nativeEmitter: ArEmitter;
  halcyraClient: HalcyraClient;
  mappingState: MappingState | null;
  children?: ReactNode;
}

/** Provides the captures of this device and their uploads while a user is signed in. */
export function UploadManagerContextBase({ mappingState, children, ...inputs }: UploadManagerProps) {
  const latest = useRef(inputs);
  latest.current = inputs;
  const [{ store, pipeline }] = useState(() => {
    const store = new CaptureSessionStore({
      ...inputs,
      beginVideoMapping: (video, sensors) => latest.current.beginVideoMapping(video, sensors),
      endVideoMapping: () => latest.current.endVideoMapping(),
    });
    const manager = new UploadManager(inputs.nativeEmitter, inputs.halcyraClient);
    return { store, pipeline: new UploadPipeline(store, manager, () => latest.current) };
  });
  useEffect(() => {
    store._initialize().catch((error) => log.error('Failed to restore earlier captures', error));
  }, [store]);
  useEffect(() => pipeline.subscribe(), [pipeline]);
  useEffect(() => store.updateFrameCount(mappingState), [store, mappingState]);

  const sessions = useSyncExternalStore(store.subscribe, store.getSessions, store.getSessions);
  const value = useMemo(() => {
    const { beginMapping, endMapping, updateSpaceCreationState, getSpaceCreationState } = store;
    const { findIdentifierForSessionID } = store;
    const { initiateUpload, resetSession, deleteSession } = pipeline;
    return {
      sessions,
      beginMapping,
      endMapping,
      updateSpaceCreationState,
      getSpaceCreationState,
      initiateUpload,
      deleteSession,
      resetSession,
      findIdentifierForSessionID,
    };
  }, [store, pipeline, sessions]);
  return <UploadManagerContext value={value}>{children}</UploadManagerContext>;
}
