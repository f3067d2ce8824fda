import { useCallback, useSyncExternalStore } from 'react';
import { ExtensionLifecycleEvents } from '../manager/ExtensionLifecycleEvents';
import type { ExtensionManager } from '../manager/ExtensionManager';

function useManagerValue<T>(
  manager: ExtensionManager,
  event: keyof typeof ExtensionLifecycleEvents,
  read: () => T,
): T {
  const subscribe = useCallback(
    (onChange: () => void) => {
      manager.on(event, onChange);
      return () => manager.remove(event, onChange);
    },
    [manager, event],
  );
  return useSyncExternalStore(subscribe, read);
}

/** Subscribes to the name of the focused extension. */
export function useExtensionFocus(manager: ExtensionManager) {
  const extensionFocus = useManagerValue(manager, ExtensionLifecycleEvents.Focus, () => manager.focus());
  return { extensionFocus, setExtensionFocus: manager.setFocus };
}

/** Subscribes to the editor's mode. */
export function useExtensionMode(manager: ExtensionManager) {
  const extensionMode = useManagerValue(manager, ExtensionLifecycleEvents.Mode, () => manager.mode());
  return { extensionMode, setExtensionMode: manager.setMode };
}
