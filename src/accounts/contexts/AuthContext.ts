import { createContext } from 'react';
import type { IDENTITY_PROVIDERS } from '#/app/constants/names';
import type { UserDeleteInput } from '#/data/inputs';

export type TokenProvider = keyof typeof IDENTITY_PROVIDERS;

/** What the app knows of the person's session. */
export interface SessionFlags {
  isLoggedIn: boolean;
  isInSignUpFlow: boolean;
  /** Signed in, but without a username or a profile picture. */
  userMissingInfo: boolean;
  /** The account has just been deleted. */
  isDeleted: boolean;
  /** Why the signed-in person's record could not be fetched. */
  fetchUserError: Error | undefined;
  userGroups: ReadonlySet<string>;
}

export interface Auth extends SessionFlags {
  /** Reads the token and the person's record again. */
  updateUser(): Promise<void>;
  logout(): Promise<void>;
  /** Fails when the service does, and the person stays signed in. */
  deleteAccount(input: UserDeleteInput): Promise<unknown>;
  beginSignUp(): void;
  cancelSignUp(): void;
  /** To be called once a provider holds the tokens of a person who has just signed in. */
  signedIn(provider: TokenProvider): Promise<void>;
}

const nothing = async () => {};

export const AuthContext = createContext<Auth>({
  isLoggedIn: false,
  isInSignUpFlow: false,
  userMissingInfo: false,
  isDeleted: false,
  fetchUserError: undefined,
  userGroups: new Set(),
  updateUser: nothing,
  logout: nothing,
  deleteAccount: nothing,
  beginSignUp: nothing,
  cancelSignUp: nothing,
  signedIn: nothing,
});
