import { createContext } from 'react';
import type { MyUserProfileInfo, UserProfileInfo } from '#/data/types';
import { createEmptyUserProfileInfo } from '#/data/users/createEmptyUserProfileInfo';

/** The offline user has only the common fields. */
export type LoggedInUser = UserProfileInfo & Partial<MyUserProfileInfo>;

/** The signed-in user, from the cache. */
export const LoggedInContext = createContext<LoggedInUser>(createEmptyUserProfileInfo(''));
