import type { Google } from './types';

/** The phone app has no native part for this: users sign in with their phone number or e-mail address. */
export const google: Google = {
  isAvailable: false,
  configure: async () => {},
  signIn: async () => {
    throw new Error('This app cannot sign in with Google.');
  },
  token: async () => undefined,
  revoke: async () => {},
};
