import { type ReactNode, useEffect, useRef, useState } from 'react';
import { useStableCallback } from '../useStableCallback';

const DEBOUNCE_MS = 500;

export interface ModalControllerProps {
  /** Used in the "open_..." and "close_..." analytics events. */
  modalName: string;
  analytics?: { logEvent(name: string): void };
  defaultOpen?: boolean;
  children: (modal: { isOpen: boolean; toggleIsOpen(): void }) => ReactNode;
}

/** Tracks whether a modal is open. Ignores a rapid second tap, so a double tap does not close it. */
export function ModalController({
  modalName,
  analytics,
  defaultOpen = false,
  children,
}: ModalControllerProps) {
  const [isOpen, setIsOpen] = useState(!!defaultOpen);
  const pending = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(pending.current), []);

  const toggle = useStableCallback(() => {
    analytics?.logEvent(`${isOpen ? 'close' : 'open'}_${modalName}`);
    setIsOpen(!isOpen);
  });

  return children({
    isOpen,
    toggleIsOpen() {
      clearTimeout(pending.current);
      pending.current = setTimeout(toggle, DEBOUNCE_MS);
    },
  });
}
