import { useEffect, useMemo, useRef } from 'react';
import { View, type ViewProps } from 'react-native';
import { focus } from '#/platform/focus';
import { useLatest } from '#/platform/hooks/useLatest';

interface Props extends ViewProps {
  /** The accessible name. */
  label: string;
  /** For a view that stays mounted while closed. It is then an ordinary view. */
  isOpen?: boolean;
  /** Called on Escape. Omit it where the user has to choose. */
  onDismiss?: () => void;
}

/** The view of a sheet, drawer or dialog. While open it holds the keyboard focus, and then gives it back. */
export function DialogView({ label, isOpen = true, onDismiss, ...other }: Props) {
  const view = useRef<View>(null);
  const dismiss = useLatest(onDismiss);
  // Read during render: by the time that effects run, a field inside may have taken the focus.
  const opener = useMemo(() => isOpen && focus.current(), [isOpen]);
  useEffect(() => {
    if (isOpen) return focus.trap(view.current, { opener, getDismiss: () => dismiss.current });
  }, [isOpen, opener]);
  const dialog: ViewProps = { role: 'dialog', 'aria-modal': true, 'aria-label': label, tabIndex: -1 };
  return <View {...(isOpen && dialog)} {...other} ref={view} />;
}
