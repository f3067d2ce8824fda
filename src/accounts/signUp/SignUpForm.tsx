import {
  createContext,
  type ReactNode,
  type Ref,
  useContext,
  useImperativeHandle,
  useSyncExternalStore,
} from 'react';
import type { HandlesBackPress, Navigator } from '#/core/types/Navigator';
import { useSession } from '../session/SessionContext';
import { BACK, FORWARD } from '../transitions';
import type { SignUp, SignUpScreen } from './SignUp';

const SignUpContext = createContext<SignUp | undefined>(undefined);

/** Holds the form above the screens, since a covered screen is unmounted. */
export function SignUpForm({ signUp, children }: { signUp: SignUp; children?: ReactNode }) {
  return <SignUpContext value={signUp}>{children}</SignUpContext>;
}

export interface SignUpScreenProps {
  navigator: Navigator;
  ref?: Ref<HandlesBackPress>;
}

/** Returns the form values, and navigation to the previous and next step. */
export function useSignUp(
  screen: SignUpScreen,
  { navigator, ref }: SignUpScreenProps,
  /** Handles the back action within the step. Returns true if it did. */
  handleBack?: () => boolean,
) {
  const signUp = useContext(SignUpContext);
  if (!signUp) throw new Error('useSignUp must be used within SignUpForm.');
  const session = useSession();
  const { form } = useSyncExternalStore(signUp.subscribe, signUp.getState);

  const goTo = (name: SignUpScreen, transition: typeof FORWARD | typeof BACK) => {
    if (navigator.replaceScreen({ name }, transition)) return;
    // The last transition is still running, so switch without one.
    navigator.startTransaction();
    navigator.replaceScreen({ name });
    navigator.commitTransaction();
  };
  const goBack = async () => {
    // The step is complete and its screen is transitioning out.
    const isLeaving = signUp.getState().done.includes(screen);
    if (isLeaving || handleBack?.()) return;
    const previous = await signUp.back(screen);
    if (previous) goTo(previous, BACK);
    else await session.cancelSignUp();
  };
  useImperativeHandle(ref, () => ({ handleBackPress: () => void goBack() }));

  return {
    signUp,
    form,
    progress: signUp.progress(screen),
    goNext: () => goTo(signUp.next(), FORWARD),
    goBack,
  };
}
