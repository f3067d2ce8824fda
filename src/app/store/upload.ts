/*
 * Lists upload sessions with their state and progress, holding one entry for an id and putting the
 * latest added or updated first. Adding and updating both go through prependSessions, which keeps
 * these two rules, while removal just filters the list.
 */
import { type ActionsOf, createReducer } from './createReducer';

export const UploadSessionsStates = {
  NOT_UPLOADING: 'NOT_UPLOADING',
  BLOCKING_UPLOAD: 'BLOCKING_UPLOAD',
  UPLOADING: 'UPLOADING',
  FINISHED: 'FINISHED',
  FAILED: 'FAILED',
} as const;

export interface UploadSession {
  id: number;
  state: keyof typeof UploadSessionsStates;
  progress: number | null;
}

export const UploadActionCreators = {
  addUploadSessions: (sessionIds: number[]) => ({ type: 'ADD_SESSIONS' as const, sessionIds }),
  removeUploadSession: (sessionId: number) => ({ type: 'REMOVE_SESSION' as const, sessionId }),
  setUploadSessionState: (session: UploadSession) => ({ type: 'SET_UPLOAD_SESSION_STATE' as const, session }),
};

const initial = { sessions: [] as UploadSession[] };

/** Prepends the new entries, replacing older ones with the same id. */
function prependSessions(added: UploadSession[], { sessions }: typeof initial): typeof initial {
  const byId = new Map<number, UploadSession>();
  for (const session of [...added, ...sessions]) {
    // The first entry for an id wins, and the added ones come first. The Map keeps insertion
    // order, which becomes the list's order.
    if (!byId.has(session.id)) byId.set(session.id, session);
  }
  return { sessions: [...byId.values()] };
}

export const upload = createReducer<typeof initial, ActionsOf<typeof UploadActionCreators>>(initial, {
  // Adding an id that is already listed resets its state and progress.
  ADD_SESSIONS: (state, { sessionIds }) =>
    prependSessions(
      sessionIds.map((id) => ({ id, state: 'NOT_UPLOADING', progress: null })),
      state,
    ),
  // Replaces the whole entry, or creates one if the id is not listed.
  SET_UPLOAD_SESSION_STATE: (state, { session }) => prependSessions([session], state),
  REMOVE_SESSION: ({ sessions }, { sessionId }) => ({
    sessions: sessions.filter(({ id }) => id !== sessionId),
  }),
});
