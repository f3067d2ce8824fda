import { type ReactNode, useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import type { MappingState } from '#/app/contexts/ARContext';
import {
  type UploadActions,
  UploadActionsContext,
  UploadManagerContext,
} from '#/app/contexts/UploadManagerContext';
import type { ArEmitter } from '#/platform/ar/types';
import { useLatest } from '#/platform/hooks/useLatest';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { type CaptureSessionInputs, CaptureSessionStore } from './CaptureSessionStore';
import { UploadManager } from './UploadManager';
import { type UploadInputs, UploadPipeline } from './UploadPipeline';

export interface UploadManagerProps extends CaptureSessionInputs, UploadInputs {
  nativeEmitter: ArEmitter;
  halcyraClient: HalcyraClient;
  mappingState: MappingState | null;
  children?: ReactNode;
}

/** Provides the captures of this device and their uploads while a user is signed in. */
export function UploadManagerContextBase({ mappingState, children, ...inputs }: UploadManagerProps) {
  const latest = useLatest(inputs);
  const [{ store, pipeline }] = useState(() => {
    const store = new CaptureSessionStore({
      ...inputs,
      beginVideoMapping: (video, sensors) => latest.current.beginVideoMapping(video, sensors),
      endVideoMapping: () => latest.current.endVideoMapping(),
    });
    const manager = new UploadManager(inputs.nativeEmitter, inputs.halcyraClient);
    return { store, pipeline: new UploadPipeline(store, manager, () => latest.current) };
  });
  useEffect(() => store.restore(), [store]);
  useEffect(() => pipeline.subscribe(), [pipeline]);
  useEffect(() => store.updateFrameCount(mappingState), [store, mappingState]);

  const sessions = useSyncExternalStore(store.subscribe, store.getSessions, store.getSessions);
  const actions = useMemo(
    (): UploadActions => ({
      beginMapping: store.beginMapping,
      endMapping: store.endMapping,
      hasVideo: store.hasVideo,
      updateSpaceCreationState: store.updateSpaceCreationState,
      getSpaceCreationState: store.getSpaceCreationState,
      findIdentifierForSessionID: store.findIdentifierForSessionID,
      initiateUpload: pipeline.initiateUpload,
      resetSession: pipeline.resetSession,
      deleteSession: pipeline.deleteSession,
      deleteOwnSessions: store.deleteOwnSessions,
    }),
    [store, pipeline],
  );
  const value = useMemo(() => ({ sessions, ...actions }), [sessions, actions]);
  return (
    <UploadActionsContext value={actions}>
      <UploadManagerContext value={value}>{children}</UploadManagerContext>
    </UploadActionsContext>
  );
}
