/*
 * Keeps the AR session's active flag, tracking status and configuration in one Redux slice. The
 * creators build plain actions, and the reducer table answers each with a copy of the slice in
 * which only the affected branch is replaced. Two of the actions change nested configuration, so
 * their handlers copy each level on the way down.
 */
import { type ActionsOf, createReducer } from './createReducer';

export interface TrackingState {
  trackingState: string;
  trackingStateReason: string;
}

export const ARActionCreators = {
  setARState: (active: boolean) => ({ type: 'SET_AR_ACTIVE_STATE' as const, active }),
  setTrackingState: (tracking: TrackingState) => ({ type: 'SET_AR_TRACKING_STATE' as const, tracking }),
  setPlaneDetection: (enabled: boolean) => ({ type: 'SET_AR_PLANE_DETECTION' as const, enabled }),
  setEnvironmentLighting: (enabled: boolean) => ({ type: 'SET_AR_ENVIROMENT_LIGHTING' as const, enabled }),
};

const initial = {
  active: false,
  tracking: { trackingState: '', trackingStateReason: '' } as TrackingState,
  config: {
    tracking: 'ARWorldTrackingConfiguration',
    detection: { detectPlanes: true, detectImages: [] as unknown[] },
    transition: { resetTracking: true, removeExistingAnchors: true },
    disableEnvironmentLighting: false,
  },
};

export const ar = createReducer<typeof initial, ActionsOf<typeof ARActionCreators>>(initial, {
  SET_AR_ACTIVE_STATE: (state, { active }) => ({ ...state, active }),
  SET_AR_TRACKING_STATE: (state, { tracking }) => ({ ...state, tracking }),
  SET_AR_PLANE_DETECTION: (state, { enabled }) => {
    // The spreads keep detectImages and the other config branches. Changing detectPlanes in place
    // would leave the old references, and subscribers that compare them would miss the change.
    const detection = { ...state.config.detection, detectPlanes: enabled };
    return { ...state, config: { ...state.config, detection } };
  },
  // The flag is stored inverted: enabled false gives disableEnvironmentLighting true.
  SET_AR_ENVIROMENT_LIGHTING: (state, { enabled }) => ({
    ...state,
    config: { ...state.config, disableEnvironmentLighting: !enabled },
  }),
});
