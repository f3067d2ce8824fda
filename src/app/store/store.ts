import {
  applyMiddleware,
  combineReducers,
  legacy_createStore as createStore,
  type UnknownAction,
} from 'redux';
import { type ThunkDispatch, thunk } from 'redux-thunk';
import { ar } from './ar';
import { auth, authActions } from './auth';
import { browser } from './browser';
import { map } from './map';
import { remoteConfig } from './remoteConfig';
import { ui, uiActions } from './ui';
import { upload } from './upload';

const reducer = combineReducers({ ar, auth, ui, upload, browser, map, remoteConfig });

export type StoreState = ReturnType<typeof reducer>;

/** The store is not persisted. */
export const createAppStore = () =>
  createStore(reducer, applyMiddleware<ThunkDispatch<StoreState, unknown, UnknownAction>>(thunk));

/** The state that the AR session and the uploads share with screens. */
export const store = createAppStore();

export const actions = { auth: authActions, ui: uiActions };
