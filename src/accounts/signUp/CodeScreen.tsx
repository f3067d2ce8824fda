import { SIGNUP_SCREENS } from '#/core/constants/accountConstants';
import { COPIES } from '#/core/constants/COPIES';
import { CodeStep } from '../views/CodeStep';
import { type SignUpScreenProps, useSignUp } from './SignUpForm';

export function CodeScreen(props: SignUpScreenProps) {
  const { signUp, form, progress, goNext, goBack } = useSignUp(SIGNUP_SCREENS.CODE, props);
  return (
    <CodeStep
      navigator={props.navigator}
      contact={form.email ?? form.phoneNumber ?? ''}
      progress={progress}
      buttonText={COPIES.SIGNUP_NEXT}
      onBack={goBack}
      onResend={() => signUp.resendCode()}
      onCode={async (code) => {
        if (!(await signUp.enterCode(code)))
          return 'That worked. One last code is on its way, to log you in.';
        goNext();
      }}
    />
  );
}
