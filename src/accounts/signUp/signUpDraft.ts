import { Draft } from '../Draft';

/** What a user has entered so far while signing up. */
export interface SignUpForm {
  whitelistCode?: string;
  /** "YYYY-MM-DD" */
  birthday?: string;
  email?: string;
  phoneNumber?: string;
  marketingOptIn?: boolean;
  firstName?: string;
  lastName?: string;
  username?: string;
  profileUrl?: string;
}

export interface SignUpDraft {
  form: SignUpForm;
  /** The screens that are behind the user. */
  done: string[];
  /** Made by the app, for the first sign-in alone. */
  password?: string;
  /** The account existed before: the code to be entered is one to log in with. */
  isLogIn?: boolean;
  /** Made by this sign-up: nothing is lost with it yet. */
  isNewAccount?: boolean;
}

/** A sign-up that is under way. No code lives longer, and by then nobody remembers what they were about to do. */
export const signUpDraft = new Draft<SignUpDraft>('sign-up', 24 * 60 * 60 * 1000);
