/*
 * Holds the login state, the values entered during sign-up and the auth screen being shown. The
 * entered values sit directly on the slice beside the flags, under the names listed in FIELDS, so
 * one action can set any of them and another can reset them together. Simple creators return plain
 * actions, while resumeSignUp and saveFieldValue return functions, which need a store whose
 * middleware calls them with dispatch and getState.
 */
import type { Dispatch } from 'redux';
import { FIELDS, SIGN_UP_SCREEN_ORDER } from '#/core/constants/accountConstants';
import { type ActionsOf, createReducer } from './createReducer';

/**
 * The union of the values in FIELDS, not of its keys, because the values serve as property names
 * on the slice.
 */
type Field = (typeof FIELDS)[keyof typeof FIELDS];
type Fields = Record<Field, unknown>;

/** A user whose sign-up was interrupted. */
export interface UnfinishedUser {
  birthday?: string;
  phone_number?: string;
  first_name?: string;
  last_name?: string;
  user_name?: string;
  profile_url?: string;
}

export interface AuthState extends Fields {
  isLoggedIn: boolean;
  activeScreen: string;
  screens: readonly string[];
  user: unknown;
  userGroups: unknown[];
  isInSignUpFlow: boolean;
  isInForgotPasswordFlow: boolean;
}

const plainActions = {
  onLoginSuccess: (user: unknown) => ({ type: 'AUTH/LOGIN_SUCCESS' as const, user }),
  onLogout: () => ({ type: 'AUTH/LOGOUT' as const }),
  onBeginSignUp: () => ({ type: 'AUTH/BEGIN_SIGNUP' as const }),
  onCompleteSignUp: () => ({ type: 'AUTH/COMPLETE_SIGNUP' as const }),
  clearFieldValues: () => ({ type: 'AUTH/CLEAR_FIELD_VALUES' as const }),
  setAuthScreen: (screen: string) => ({ type: 'AUTH/SET_AUTH_SCREEN' as const, screen }),
  isInForgotPasswordFlow: () => ({ type: 'AUTH/IS_IN_FORGOT_PASSWORD_FLOW' as const }),
};

/**
 * ActionsOf can only read creators that return an action object, so actions dispatched from inside
 * a function have to be spelled out here.
 */
type Action =
  | ActionsOf<typeof plainActions>
  | { type: 'AUTH/RESUME_SIGNUP'; user: UnfinishedUser; screen: string }
  | { type: 'AUTH/SAVE_FIELD_VALUE'; field: Field; value: unknown }
  | { type: 'AUTH/SET_USER_GROUPS'; groups: unknown[] };

export const authActions = {
  ...plainActions,
  resumeSignUp: (user: UnfinishedUser) => (dispatch: Dispatch<Action>) => {
    // Sign-up resumes at FIRST_NAME whichever values the user already has.
    dispatch({ type: 'AUTH/RESUME_SIGNUP', user, screen: 'FIRST_NAME' });
  },
  /** Resolves to the updated slice. */
  saveFieldValue:
    (field: Field, value: unknown) =>
    async (dispatch: Dispatch<Action>, getState: () => { auth: AuthState }) => {
      dispatch({ type: 'AUTH/SAVE_FIELD_VALUE', field, value });
      // The reducer has already run when dispatch returns, so this slice contains the new value.
      return getState().auth;
    },
};

/**
 * Shared by the initial state and by CLEAR_FIELD_VALUES, so clearing brings back exactly the
 * starting values, for example email: null.
 */
const emptyFields = Object.fromEntries(Object.values(FIELDS).map((field) => [field, null])) as Fields;

/**
 * The empty fields are spread first, so a property named below would win over a field of the same
 * name.
 */
const initial: AuthState = {
  ...emptyFields,
  isLoggedIn: false,
  activeScreen: SIGN_UP_SCREEN_ORDER[0],
  screens: SIGN_UP_SCREEN_ORDER,
  user: null,
  userGroups: [],
  isInSignUpFlow: false,
  isInForgotPasswordFlow: false,
};

/**
 * RESUME_SIGNUP copies the user's values to differently named properties, such as user_name to
 * nickname. One that the user lacks is stored as undefined, replacing what was there.
 */
export const auth = createReducer<AuthState, Action>(initial, {
  'AUTH/LOGIN_SUCCESS': (state, { user }) => ({ ...state, isLoggedIn: true, user }),
  'AUTH/LOGOUT': (state) => ({ ...state, isLoggedIn: false, user: null }),
  'AUTH/SAVE_FIELD_VALUE': (state, { field, value }) => ({ ...state, [field]: value }),
  'AUTH/BEGIN_SIGNUP': (state) => ({ ...state, isInSignUpFlow: true }),
  'AUTH/COMPLETE_SIGNUP': (state) => ({ ...state, isInSignUpFlow: false }),
  'AUTH/RESUME_SIGNUP': (state, { user, screen }) => ({
    ...state,
    birthdate: user.birthday,
    phoneNumber: user.phone_number,
    firstName: user.first_name,
    lastName: user.last_name,
    nickname: user.user_name,
    picture: user.profile_url,
    activeScreen: screen,
    isInSignUpFlow: true,
  }),
  'AUTH/CLEAR_FIELD_VALUES': (state) => ({ ...state, ...emptyFields }),
  'AUTH/SET_AUTH_SCREEN': (state, { screen }) => ({ ...state, activeScreen: screen }),
  'AUTH/IS_IN_FORGOT_PASSWORD_FLOW': (state) => ({ ...state, isInForgotPasswordFlow: true }),
  'AUTH/SET_USER_GROUPS': (state, { groups }) => ({ ...state, userGroups: groups }),
});
