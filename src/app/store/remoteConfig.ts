/*
 * Holds the maintenance and upgrade settings, starting from defaults that later partial configs
 * overlay.
 */
import { type ActionsOf, createReducer } from './createReducer';

const initial = {
  maintenance: false,
  maintenanceMessage: '',
  forceUpgrade: false,
  minAcceptableVersion: '0.0.0',
};

export const RemoteConfigActionCreators = {
  updateConfig: (config: Partial<typeof initial>) => ({ type: 'UPDATE_CONFIG' as const, config }),
};

export const remoteConfig = createReducer<typeof initial, ActionsOf<typeof RemoteConfigActionCreators>>(
  initial,
  {
    // A setting missing from the config keeps its current value, not its default.
    UPDATE_CONFIG: (state, { config }) => ({ ...state, ...config }),
  },
);
