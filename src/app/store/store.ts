import {
  applyMiddleware,
  combineReducers,
  legacy_createStore as createStore,
  type Dispatch,
  type Middleware,
} from 'redux';
import { ar } from './ar';
import { auth, authActions } from './auth';
import { browser } from './browser';
import { map } from './map';
import { remoteConfig } from './remoteConfig';
import { ui, uiActions } from './ui';
import { upload } from './upload';

const reducer = combineReducers({ ar, auth, ui, upload, browser, map, remoteConfig });

export type StoreState = ReturnType<typeof reducer>;

type DispatchFunction = <Result>(
  action: (dispatch: Dispatch, getState: () => StoreState) => Result,
) => Result;

/** An action can be a function that dispatches further ones. */
const callFunctions: Middleware<DispatchFunction, StoreState> =
  ({ dispatch, getState }) =>
  (next) =>
  (action) =>
    typeof action === 'function' ? action(dispatch, getState) : next(action);

/** The store is not persisted. */
export const createAppStore = () => createStore(reducer, applyMiddleware(callFunctions));

/** The state that the AR session and the uploads share with screens. */
export const store = createAppStore();

export const actions = { auth: authActions, ui: uiActions };
