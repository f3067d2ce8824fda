import { type ReactNode, useEffect, useRef, useState } from 'react';

interface Props {
  focusedAndVisible?: boolean;
  /** In milliseconds. */
  loadingIndicatorTimeout?: number;
  children: (state: { loaded: boolean; showLoadingIndicator: boolean; onLoad(): void }) => ReactNode;
}

/** Enables the spinner on the poster when a trailer has been shown for a while without loading. */
export function SpaceListItemController({
  focusedAndVisible = true,
  loadingIndicatorTimeout = 3000,
  children,
}: Props): ReactNode {
  const [loaded, setLoaded] = useState(false);
  const [showLoadingIndicator, setShowLoadingIndicator] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  /** A preloaded player reports its load before the effect below runs. */
  const hasPlayerLoaded = useRef(false);

  useEffect(() => {
    if (!focusedAndVisible) return;
    if (!hasPlayerLoaded.current) {
      timer.current = setTimeout(() => setShowLoadingIndicator(true), loadingIndicatorTimeout);
    }
    return () => {
      hasPlayerLoaded.current = false;
      clearTimeout(timer.current);
      setShowLoadingIndicator(false);
    };
  }, [focusedAndVisible, loadingIndicatorTimeout]);

  return children({
    loaded,
    showLoadingIndicator,
    onLoad() {
      hasPlayerLoaded.current = true;
      clearTimeout(timer.current);
      setLoaded(true);
      setShowLoadingIndicator(false);
    },
  });
}
