import { Draft } from '../Draft';
import type { SignUpForm } from '../signUp/signUpDraft';

export type Addressee = Pick<SignUpForm, 'email' | 'phoneNumber'>;

/** Where a code to log in with was sent, for as long as the code is good. */
export const logInDraft = new Draft<Addressee>('log-in', 5 * 60 * 1000);
