import { secureStore } from '#/platform/secureStore';

/** What a person has entered so far while signing up. */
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
  /** The screens that are behind the person. */
  done: string[];
  /** Made by the app, for the first sign-in alone. */
  password?: string;
  /** The account existed before: the code to be entered is one to log in with. */
  isLogIn?: boolean;
  /** Made by this sign-up: nothing is lost with it yet. */
  isNewAccount?: boolean;
}

const KEY = 'sign-up';
const LIFE_MS = 24 * 60 * 60 * 1000;

/** A sign-up that is under way, kept so that a restart loses nothing. It holds a password, hence the secure store. */
export const signUpDraft = {
  async read(): Promise<SignUpDraft | undefined> {
    const text = await secureStore.get(KEY).catch(() => undefined);
    if (!text) return undefined;
    const { draft, savedAt }: { draft: SignUpDraft; savedAt: number } = JSON.parse(text);
    // No code lives longer, and by then nobody remembers what they were about to do.
    return Date.now() - savedAt < LIFE_MS ? draft : undefined;
  },
  write: (draft: SignUpDraft): Promise<void> =>
    secureStore.set(KEY, JSON.stringify({ draft, savedAt: Date.now() })),
  clear: (): Promise<void> => secureStore.remove(KEY),
};
