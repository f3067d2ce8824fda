import { useState } from 'react';
import { SIGNUP_SCREENS } from '#/core/constants/accountConstants';
import { COPIES } from '#/core/constants/COPIES';
import { StepError } from '../StepError';
import { DigitsInput } from '../views/DigitsInput';
import { StepScreen } from '../views/StepScreen';
import { useFocusAfterTransition } from '../views/useFocusAfterTransition';
import { useStep } from '../views/useStep';
import { dateOrder, formatDateDigits, getPlaceholders, parseDateDigits } from './dates';
import { type SignUpScreenProps, useSignUp } from './SignUpForm';

const ORDER = dateOrder();
const PLACEHOLDERS = getPlaceholders(ORDER);
const LENGTH = PLACEHOLDERS.join('').length;

export function BirthdayScreen(props: SignUpScreenProps) {
  const { signUp, form, progress, goNext, goBack } = useSignUp(SIGNUP_SCREENS.BIRTHDAY, props);
  const [digits, setDigits] = useState(() => formatDateDigits(form.birthday, ORDER));
  const setRef = useFocusAfterTransition(props.navigator);
  const step = useStep();
  const submit = () =>
    step.run(async () => {
      const birthday = parseDateDigits(digits, ORDER);
      if (!birthday) throw new StepError("That date doesn't exist. Please check it.");
      await signUp.enterBirthday(birthday);
      goNext();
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
        groups={PLACEHOLDERS}
        value={digits}
        onChange={step.onInput(setDigits)}
        onSubmit={submit}
      />
    </StepScreen>
  );
}
