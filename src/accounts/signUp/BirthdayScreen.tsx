import { useState } from 'react';
import { SIGNUP_SCREENS } from '#/core/constants/accountConstants';
import { COPIES } from '#/core/constants/COPIES';
import { Refusal } from '../refusals';
import { DigitsInput } from '../views/DigitsInput';
import { StepScreen } from '../views/StepScreen';
import { useFocusAtRest } from '../views/useFocusAtRest';
import { useStep } from '../views/useStep';
import { dateOrder, hintsOf, readDate, writeDate } from './dates';
import { type SignUpScreenProps, useSignUp } from './SignUpForm';

const ORDER = dateOrder();
const HINTS = hintsOf(ORDER);
const LENGTH = HINTS.join('').length;

export function BirthdayScreen(props: SignUpScreenProps) {
  const { signUp, form, progress, goOn, goBack } = useSignUp(SIGNUP_SCREENS.BIRTHDAY, props);
  const [digits, setDigits] = useState(() => writeDate(form.birthday, ORDER));
  const setRef = useFocusAtRest(props.navigator);
  const step = useStep();
  const submit = () =>
    step.run(async () => {
      const birthday = readDate(digits, ORDER);
      if (!birthday) throw new Refusal('There is no such day. Please check it.');
      await signUp.enterBirthday(birthday);
      goOn();
    });
  return (
    <StepScreen
      testID="birthday_screen"
      title={COPIES.SIGNUP_BIRTHDAY_TITLE}
      text={COPIES.SIGNUP_BIRTHDAY_EXPLANATION.trim()}
      progress={progress}
      onBack={goBack}
      step={step}
      button={{ text: COPIES.SIGNUP_NEXT, onPress: submit, isReady: digits.length === LENGTH }}
    >
      <DigitsInput
        setRef={setRef}
        testID="birthday_input"
        label={COPIES.SIGNUP_BIRTHDAY_PLACEHOLDER}
        autoComplete="birthdate-full"
        groups={HINTS}
        value={digits}
        onChange={step.onAnswer(setDigits)}
        onSubmit={submit}
      />
    </StepScreen>
  );
}
