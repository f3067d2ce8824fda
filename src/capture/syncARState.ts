import { TarsenStateTracker } from '#/app/diagnostics/TarsenStateTracker';
import { ARActionCreators } from '#/app/store/ar';
import type { createAppStore } from '#/app/store/store';
import { UploadActionCreators, type UploadSession } from '#/app/store/upload';
import { appState } from '#/platform/appState';
import type { OxlView } from '#/platform/ar/types';
import type { Files } from '#/platform/files/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { sessionDataPaths } from '#/upload/sessionDataPaths';
import { UPLOAD_STATE_CHANGE_STRING, type UploadStateChangeEvent } from '#/upload/UploadStateChangeEvent';

const log = new ChannelLogger('ARSession');
const { addUploadSessions, removeUploadSession, setUploadSessionState } = UploadActionCreators;

const UPLOAD_STATES: Record<
  UploadStateChangeEvent['type'],
  (event: UploadStateChangeEvent) => Pick<UploadSession, 'state' | 'progress'>
> = {
  BLOCKING_STARTED: () => ({ state: 'BLOCKING_UPLOAD', progress: 0 }),
  BLOCKING_PROGRESS: ({ progress = 0 }) => ({ state: 'BLOCKING_UPLOAD', progress }),
  BLOCKING_FINISHED: () => ({ state: 'UPLOADING', progress: null }),
  UPLOAD_STARTED: () => ({ state: 'UPLOADING', progress: 0 }),
  UPLOAD_PROGRESS: ({ progress = 0 }) => ({ state: 'UPLOADING', progress }),
  UPLOAD_FINISHED: ({ success }) => ({ state: success ? 'FINISHED' : 'FAILED', progress: null }),
};

// Only the AR module's own sessions are numbered. Captures have other ids, and their folders must not be deleted
// here.
const isNumbered = (id: string) => /^\d+$/.test(id);

export type StateModule = Pick<OxlView, 'startARWithConfiguration' | 'stopAR' | 'getEmitter'>;
export type SessionFolders = Pick<Files, 'list' | 'remove'>;

/** Syncs the store with the AR module, and the camera with the store. Returns an unsubscribe function. */
export function syncARState(
  store: ReturnType<typeof createAppStore>,
  view: StateModule,
  fileSystem: SessionFolders,
): () => void {
  const { sessionDataDir } = sessionDataPaths;
  fileSystem.list(sessionDataDir.replace(/\/$/, '')).then(
    (names) => store.dispatch(addUploadSessions(names.filter(isNumbered).map(Number))),
    (error) => log.warn('Failed to list earlier sessions', error),
  );

  const uploads = view
    .getEmitter()
    .addListener(UPLOAD_STATE_CHANGE_STRING, (event: UploadStateChangeEvent) => {
      if (!isNumbered(event.sessionId)) return;
      const session = { id: Number(event.sessionId), ...UPLOAD_STATES[event.type](event) };
      store.dispatch(setUploadSessionState(session));
      if (session.state !== 'FINISHED') return;
      store.dispatch(removeUploadSession(session.id));
      fileSystem
        .remove(`${sessionDataDir}${event.sessionId}`)
        .catch((error) => log.warn('Could not delete an uploaded session', error));
    });

  const syncTracking = () => {
    store.dispatch(ARActionCreators.setTrackingState(TarsenStateTracker.getState().trackingStatus));
  };
  TarsenStateTracker.emitter.on('UPDATE', syncTracking);

  let isOn = false;
  const syncCamera = () => {
    const { active, config } = store.getState().ar;
    const shouldBeOn = active && appState.current() !== 'background';
    if (shouldBeOn === isOn) return;
    isOn = shouldBeOn;
    if (isOn) view.startARWithConfiguration(config);
    else view.stopAR();
  };
  const unsubscribes = [store.subscribe(syncCamera), appState.onChange(syncCamera)];

  return () => {
    uploads.remove();
    TarsenStateTracker.emitter.off('UPDATE', syncTracking);
    for (const unsubscribe of unsubscribes) unsubscribe();
  };
}
