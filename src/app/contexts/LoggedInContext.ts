import { createContext } from 'react';
import type { MyUserProfileInfo, UserProfileInfo } from '#/data/types';
import { createEmptyUserProfileInfo } from '#/data/users/createEmptyUserProfileInfo';

/** A user who is offline has the common fields only. */
export type LoggedInUser = UserProfileInfo & Partial<MyUserProfileInfo>;

/** The signed-in user's record, from the cache. */
export const LoggedInContext = createContext<LoggedInUser>(createEmptyUserProfileInfo(''));
