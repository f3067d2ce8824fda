import {
  createContext,
  type ReactNode,
  type Ref,
  useContext,
  useImperativeHandle,
  useSyncExternalStore,
} from 'react';
import type { HandlesBackPress, Navigator } from '#/core/types/Navigator';
import { AppUIKit } from '#/ui/appKit/AppUIKit';
import { useSession } from '../session/SessionContext';
import type { SignUp, SignUpScreen } from './SignUp';

const { ScreenSlideLeft, ScreenSlideRight, OldScreenSlideLeft, OldScreenSlideRight } =
  AppUIKit.Animations.Configs;

const FORWARD = { ...ScreenSlideRight, ...OldScreenSlideRight };
const BACK = { ...ScreenSlideLeft, ...OldScreenSlideLeft };

const SignUpContext = createContext<SignUp | undefined>(undefined);

/** Holds what has been entered, above the screens: a screen that is covered is gone. */
export function SignUpForm({ signUp, children }: { signUp: SignUp; children?: ReactNode }) {
  return <SignUpContext value={signUp}>{children}</SignUpContext>;
}

export interface SignUpScreenProps {
  navigator: Navigator;
  ref?: Ref<HandlesBackPress>;
}

/** What each screen of the sign-up needs: the answers so far, and the way to the questions before and after it. */
export function useSignUp(
  screen: SignUpScreen,
  { navigator, ref }: SignUpScreenProps,
  /** What going back means here besides going to the question before, if it does: then it answers true. */
  goBackHere?: () => boolean,
) {
  const signUp = useContext(SignUpContext);
  if (!signUp) throw new Error('There is no sign-up here.');
  const session = useSession();
  const { form } = useSyncExternalStore(signUp.subscribe, signUp.getState);

  const goTo = (name: SignUpScreen, transition: typeof FORWARD | typeof BACK) => {
    if (navigator.replaceScreen({ name }, transition)) return;
    // Someone was quicker than the last movement: then there is none.
    navigator.startTransaction();
    navigator.replaceScreen({ name });
    navigator.commitTransaction();
  };
  const goBack = async () => {
    // Already answered: the screen is on its way out, and no longer the one that is meant.
    const isLeaving = signUp.getState().done.includes(screen);
    if (isLeaving || goBackHere?.()) return;
    const previous = await signUp.back(screen);
    if (previous) goTo(previous, BACK);
    else await session.cancelSignUp();
  };
  useImperativeHandle(ref, () => ({ handleBackPress: () => void goBack() }));

  return {
    signUp,
    form,
    progress: signUp.progress(screen),
    goOn: () => goTo(signUp.next(), FORWARD),
    goBack,
  };
}
