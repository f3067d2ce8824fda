import { useState } from 'react';
import { COPIES } from '#/core/constants/COPIES';
import type { Navigator } from '#/core/types/Navigator';
import { Text } from '#/ui/appKit/Text';
import { StepError } from '../StepError';
import { CODE_LENGTH, CodeInput } from './CodeInput';
import { GREY_TEXT, StepScreen } from './StepScreen';
import { TextLink } from './TextLink';
import { useFocusAfterTransition } from './useFocusAfterTransition';
import { useStep } from './useStep';

interface Props {
  navigator: Navigator;
  /** The recipient of the code. */
  contact: string;
  progress?: number;
  buttonText: string;
  onBack: () => void;
  /** May resolve to a notice, if another code is needed. */
  onCode: (code: string) => Promise<string | undefined>;
  onResend: () => Promise<void>;
}

/** Asks for a code, and submits it as soon as it is complete. */
export function CodeStep({ navigator, contact, onCode, onResend, buttonText, ...screen }: Props) {
  const isEmail = contact.includes('@');
  const [code, setCode] = useState('');
  const [notice, setNotice] = useState<string>();
  const setRef = useFocusAfterTransition(navigator);
  const step = useStep();

  const send = (digits: string) =>
    step.run(async () => {
      try {
        setNotice(await onCode(digits));
        setCode('');
      } catch (error) {
        // After a network failure the code is unchecked, so keep it for the retry.
        if (!(error instanceof StepError && error.kind === 'network')) setCode('');
        throw error;
      }
    });
  const resend = () =>
    step.run(async () => {
      setCode('');
      await onResend();
      setNotice(isEmail ? COPIES.SIGNUP_CODE_EMAIL_BLURB : COPIES.SIGNUP_CODE_PHONE_BLURB);
    });
  return (
    <StepScreen
      testID="code_screen"
      {...screen}
      title={isEmail ? 'Check your inbox' : 'Check your messages'}
      text={COPIES.SIGNUP_CODE_SUBTITLE_PREFIX + contact}
      step={step}
      onRecover={resend}
      button={{ text: buttonText, onPress: () => send(code), isReady: code.length === CODE_LENGTH }}
      help={
        <>
          {!step.error && (
            <Text size={16} lineHeight={22} color={GREY_TEXT} testID="notice" style={{ marginTop: 14 }}>
              {notice ?? COPIES.SIGNUP_CODE_EXPLANATION}
            </Text>
          )}
          {!step.error?.recovery && (
            <TextLink
              text={COPIES.SIGNUP_RESEND_CODE_SMALL}
              testID="resend_code"
              disabled={step.isBusy}
              onPress={resend}
            />
          )}
        </>
      }
    >
      <CodeInput
        setRef={setRef}
        value={code}
        onChange={step.onInput((digits: string) => {
          setCode(digits);
          if (digits.length === CODE_LENGTH) send(digits);
        })}
        onSubmit={() => send(code)}
      />
    </StepScreen>
  );
}
