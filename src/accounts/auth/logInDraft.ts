import { Draft } from '../Draft';
import type { SignUpForm } from '../signUp/signUpDraft';

export type CodeRecipient = Pick<SignUpForm, 'email' | 'phoneNumber'>;

/** The recipient of a login code, kept while the code is valid. */
export const logInDraft = new Draft<CodeRecipient>('log-in', 5 * 60 * 1000);
