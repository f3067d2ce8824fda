import type { Google } from './types';

/** No native module for Google sign-in: users sign in with their phone number or email address. */
export const google: Google = {
  isAvailable: false,
  configure: async () => {},
  signIn: async () => {
    throw new Error('This app cannot sign in with Google.');
  },
  token: async () => undefined,
  revoke: async () => {},
};
