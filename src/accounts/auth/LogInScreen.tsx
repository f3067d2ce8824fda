import { type Ref, useContext, useImperativeHandle, useState } from 'react';
import { COPIES } from '#/core/constants/COPIES';
import { ERRORS } from '#/core/constants/ERRORS';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { HandlesBackPress, ScreenProps } from '#/core/types/Navigator';
import { google } from '#/platform/google';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { StepError } from '../StepError';
import { useSession } from '../session/SessionContext';
import { FORWARD } from '../transitions';
import { CodeStep } from '../views/CodeStep';
import {
  type Contact,
  ContactInput,
  contactFrom,
  isComplete,
  isValid,
  toRecipient,
} from '../views/ContactInput';
import { StepScreen } from '../views/StepScreen';
import { useFocusAfterTransition } from '../views/useFocusAfterTransition';
import { useStep } from '../views/useStep';
import { LogIn } from './LogIn';
import type { CodeRecipient } from './logInDraft';

interface Props extends ScreenProps {
  /** Set when the code has been sent already. */
  codeSentTo?: CodeRecipient;
  ref?: Ref<HandlesBackPress>;
}

export function LogInScreen({ navigator, codeSentTo, ref }: Props) {
  const session = useSession();
  const [logIn] = useState(() => new LogIn(session));
  const [contact, setContact] = useState(() => contactFrom(codeSentTo ?? {}));
  const [isCodeSent, setCodeSent] = useState(codeSentTo !== undefined);

  const goBack = () => {
    if (isCodeSent) {
      setCodeSent(false);
      session.clearPendingLogIn();
    } else navigator.popScreen(FORWARD);
  };
  useImperativeHandle(ref, () => ({ handleBackPress: goBack }));

  if (!isCodeSent) {
    return (
      <ContactStep
        navigator={navigator}
        logIn={logIn}
        contact={contact}
        onChange={setContact}
        onBack={goBack}
        onSent={() => setCodeSent(true)}
      />
    );
  }
  return (
    <CodeStep
      navigator={navigator}
      contact={contact.isPhone ? contact.phoneNumber : contact.email}
      buttonText={COPIES.PASSCODE_LOGIN_BUTTON}
      onBack={goBack}
      onResend={() => logIn.resendCode(toRecipient(contact))}
      onCode={async (code) => {
        await logIn.enterCode(code);
        return undefined;
      }}
    />
  );
}

interface ContactStepProps extends ScreenProps {
  logIn: LogIn;
  contact: Contact;
  onChange: (contact: Contact) => void;
  onBack: () => void;
  onSent: () => void;
}

function ContactStep({ navigator, logIn, contact, onChange, onBack, onSent }: ContactStepProps) {
  const { enableSSOLocalFlag } = useContext(FlagsContext).settings;
  const setRef = useFocusAfterTransition(navigator);
  const step = useStep();
  const { isPhone } = contact;
  const submit = () =>
    step.run(async () => {
      if (!(await isValid(contact))) {
        throw new StepError(
          isPhone ? ERRORS.LOGIN_VALIDATION_PHONE_ERROR : ERRORS.LOGIN_VALIDATION_EMAIL_ERROR,
        );
      }
      if (await logIn.sendCode(toRecipient(contact))) onSent();
    });
  return (
    <StepScreen
      testID="login_screen"
      title={COPIES.LOGIN_HEADER_TITLE}
      text={isPhone ? COPIES.LOGIN_PHONE_HINT_MESSAGE : COPIES.LOGIN_EMAIL_HINT_MESSAGE}
      onBack={onBack}
      step={step}
      onRecover={() => step.run(() => logIn.signUp(toRecipient(contact)))}
      button={{ text: COPIES.SIGNUP_NEXT, onPress: submit, isReady: isComplete(contact) }}
      footer={
        enableSSOLocalFlag &&
        google.isAvailable && (
          <PrimaryButton
            secondary
            largeText
            text={COPIES.LOGIN_GOOGLE.toUpperCase()}
            testID="google_button"
            disabled={step.isBusy}
            onPress={() => step.run(() => logIn.withGoogle())}
            style={{ button: { marginBottom: 12 } }}
          />
        )
      }
    >
      <ContactInput setRef={setRef} value={contact} onChange={step.onInput(onChange)} onSubmit={submit} />
    </StepScreen>
  );
}
