import { createContext, useContext } from 'react';
import { ErrorScreen } from './ErrorScreen';

/** Leaves the enclosing screen. Absent where there is nothing to go back to. */
export const GoBackContext = createContext<(() => void) | undefined>(undefined);

interface Props {
  title: string;
  subTitle?: string;
  onRetry: () => void;
}

/** Stands in for a screen that failed, and offers to try again or to go back. */
export function RetryScreen({ onRetry, ...texts }: Props) {
  const goBack = useContext(GoBackContext);
  const buttons = [{ id: 'retry_button', text: 'RETRY', onPress: onRetry }];
  if (goBack) buttons.push({ id: 'go_back_button', text: 'GO BACK', onPress: goBack });
  return <ErrorScreen {...texts} buttons={buttons} />;
}
