import { createContext } from 'react';
import type { UserDeleteInput } from '#/data/schema';

/** The state of the user's session. */
export interface SessionFlags {
  isLoggedIn: boolean;
  isInSignUpFlow: boolean;
  /** Signed in, but without a username or a profile photo. */
  userMissingInfo: boolean;
  /** The account has just been deleted. */
  isDeleted: boolean;
  /** The error from fetching the signed-in user. */
  fetchUserError: Error | undefined;
  userGroups: ReadonlySet<string>;
}

export interface Auth extends SessionFlags {
  /** Refetches the token and the user. */
  updateUser(): Promise<void>;
  logout(): Promise<void>;
  /** Rejects if the request fails; the user then stays signed in. */
  deleteAccount(input: UserDeleteInput): Promise<unknown>;
}

const noop = async () => {};

export const SIGNED_OUT: SessionFlags = {
  isLoggedIn: false,
  isInSignUpFlow: false,
  userMissingInfo: false,
  isDeleted: false,
  fetchUserError: undefined,
  userGroups: new Set(),
};

export const AuthContext = createContext<Auth>({
  ...SIGNED_OUT,
  updateUser: noop,
  logout: noop,
  deleteAccount: noop,
});
