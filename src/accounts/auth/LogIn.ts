import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import { SIGNUP_SCREENS } from '#/core/constants/accountConstants';
import { ERRORS } from '#/core/constants/ERRORS';
import { IDENTITY_PROVIDERS } from '#/core/constants/names';
import { google } from '#/platform/google';
import { identity } from '#/platform/identity';
import { IdentityFailure } from '#/platform/identity/IdentityFailure';
import { CODE_TEXTS, logInTexts, Refusal, refusalOf } from '../refusals';
import type { SessionOwner } from '../session/SessionOwner';
import { signUpDraft } from '../signUp/signUpDraft';
import { type Addressee, logInDraft } from './logInDraft';

const nameOf = ({ email, phoneNumber }: Addressee) => email ?? phoneNumber ?? '';

/** Logs in with a one-time code or with Google. */
export class LogIn {
  constructor(private readonly session: SessionOwner) {}

  /** Sends a code. Resolves to false for an unconfirmed account, which resumes its sign-up instead. */
  async sendCode(contact: Addressee): Promise<boolean> {
    this.session.logEvent(ANALYTICS_EVENTS.LOGIN_START);
    const texts = logInTexts(contact.email !== undefined);
    try {
      await identity.signIn(nameOf(contact));
      await logInDraft.write(contact);
      return true;
    } catch (error) {
      if (!(error instanceof IdentityFailure) || error.kind !== 'unconfirmed')
        throw this.failed(error, texts);
      await identity.resend(nameOf(contact)).catch((reason) => {
        throw this.failed(reason, texts);
      });
      await this.signUp(contact, [SIGNUP_SCREENS.PHONE_EMAIL]);
      return false;
    }
  }

  async resendCode(contact: Addressee): Promise<void> {
    this.session.logEvent(ANALYTICS_EVENTS.RESEND_CODE);
    await identity.signIn(nameOf(contact)).catch((error) => {
      throw this.failed(error, CODE_TEXTS);
    });
    await logInDraft.write(contact);
  }

  async enterCode(code: string): Promise<void> {
    await identity.respondToChallenge(code).catch((error) => {
      throw this.failed(error, CODE_TEXTS);
    });
    await this.session.signedIn(IDENTITY_PROVIDERS.COGNITO);
  }

  async withGoogle(): Promise<void> {
    this.session.logEvent(ANALYTICS_EVENTS.LOGIN_START, { provider: IDENTITY_PROVIDERS.GOOGLE });
    const isSignedIn = await google.signIn().catch((error) => {
      this.failed(error, { other: ERRORS.SSO_FAIL_ERROR });
      throw new Refusal(ERRORS.SSO_FAIL_ERROR);
    });
    if (isSignedIn) await this.session.signedIn(IDENTITY_PROVIDERS.GOOGLE);
  }

  /** Switches to the sign-up, keeping the input so far. */
  async signUp(form: Addressee, done: string[] = []): Promise<void> {
    await signUpDraft.write({ form, done });
    this.session.beginSignUp();
  }

  private failed(error: unknown, texts: Parameters<typeof refusalOf>[1]): Refusal {
    const refusal = refusalOf(error, texts);
    this.session.logEvent(ANALYTICS_EVENTS.LOGIN_FAILED, { reason: refusal.message });
    return refusal;
  }
}
