import { useState } from 'react';
import { SIGNUP_SCREENS } from '#/core/constants/accountConstants';
import { COPIES } from '#/core/constants/COPIES';
import { TextInput } from '#/ui/appKit/TextInput';
import { StepScreen } from '../views/StepScreen';
import { useFocusAfterTransition } from '../views/useFocusAfterTransition';
import { useStep } from '../views/useStep';
import { type SignUpScreenProps, useSignUp } from './SignUpForm';

export function WhitelistScreen(props: SignUpScreenProps) {
  const { signUp, form, progress, goNext, goBack } = useSignUp(SIGNUP_SCREENS.WHITELIST, props);
  const [code, setCode] = useState(form.whitelistCode ?? '');
  const setRef = useFocusAfterTransition(props.navigator);
  const step = useStep();
  const submit = () => step.run(() => signUp.enterInvitation(code.trim()).then(goNext));
  return (
    <StepScreen
      testID="whitelist_screen"
      title="Do you have an invitation?"
      text="Enter the code that a friend has shared with you."
      progress={progress}
      onBack={goBack}
      step={step}
      button={{ text: COPIES.SIGNUP_NEXT, onPress: submit, isReady: code.trim() !== '' }}
    >
      <TextInput
        setRef={setRef}
        testID="whitelist_input"
        placeholder="Invitation code"
        autoCapitalize="none"
        autoCorrect={false}
        value={code}
        onChangeText={step.onInput(setCode)}
        onSubmitEditing={submit}
      />
    </StepScreen>
  );
}
