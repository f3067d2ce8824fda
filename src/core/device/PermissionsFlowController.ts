import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { alerts } from '#/platform/alerts';
import { appState } from '#/platform/appState';
import { useLatest } from '#/platform/hooks/useLatest';
import { permissions } from '#/platform/permissions';
import type { PermissionName, PermissionStatus } from '#/platform/permissions/types';
import { messageOf } from '../messageOf';
import { goToDeviceSettings } from './goToDeviceSettings';

interface PermissionState {
  /** The last known status; null after a failed check. */
  permission: PermissionStatus | null;
  error: string | null;
}

export interface PermissionsFlowControllerProps {
  permissionName: PermissionName;
  /** Runs once the permission is granted. */
  permissionedMethod: () => unknown;
  callPermissionMethodOnMount?: boolean;
  /** If the title and description are set, the user is prompted before the settings open. */
  settingsPromptTitle?: string;
  settingsPromptDescription?: string;
  openSettingsPrompt?: (title: string, description: string) => void;
  permissionsLib?: typeof permissions;
  children: (args: PermissionState & { callPermissionedMethod: () => Promise<void> }) => ReactNode;
}

function showSettingsPrompt(title: string, description: string): void {
  alerts.show(title, description, [
    { text: 'Cancel', style: 'cancel' },
    { text: 'Settings', onPress: goToDeviceSettings },
  ]);
}

/** Runs an action that needs a permission: requests it first, or opens the settings if it was denied. */
export function PermissionsFlowController(props: PermissionsFlowControllerProps) {
  const { permissionName, permissionsLib = permissions, children } = props;
  const [state, setState] = useState<PermissionState>({ permission: null, error: null });
  const latest = useLatest({ props, state });

  useEffect(() => {
    let isMounted = true;
    const check = async () => {
      let next: PermissionState;
      try {
        next = { permission: await permissionsLib.check(permissionName), error: null };
      } catch (error) {
        next = { permission: null, error: messageOf(error) };
      }
      if (!isMounted) return;
      const { callPermissionMethodOnMount, permissionedMethod } = latest.current.props;
      if (next.permission === 'authorized' && callPermissionMethodOnMount) {
        next.error = tryCall(permissionedMethod);
      }
      setState(next);
    };
    check();

    // The user may have changed it in the settings.
    const unsubscribe = appState.onChange(async (nextAppState) => {
      if (nextAppState !== 'active') return;
      const permission = await permissionsLib.check(permissionName).catch(() => null);
      if (!isMounted || !permission) return;
      // Some systems report a denial as "undetermined"; keep it denied.
      setState((previous) =>
        permission === 'undetermined' && isDenied(previous.permission)
          ? previous
          : { ...previous, permission },
      );
    });
    return () => {
      isMounted = false;
      unsubscribe();
    };
  }, [permissionsLib, permissionName]);

  const callPermissionedMethod = useCallback(async () => {
    const { props, state } = latest.current;
    setState(await handlePress(props, state));
  }, []);

  return children({ ...state, callPermissionedMethod });
}

const isDenied = (permission: PermissionStatus | null) =>
  permission === 'denied' || permission === 'restricted';

/** Calls the method, and returns the message of a synchronous error. */
function tryCall(method: () => unknown): string | null {
  try {
    method();
    return null;
  } catch (error) {
    return messageOf(error);
  }
}

/** Handles a press, and resolves to the new state. */
async function handlePress(
  props: PermissionsFlowControllerProps,
  state: PermissionState,
): Promise<PermissionState> {
  const { permissionName, permissionedMethod, permissionsLib = permissions } = props;
  const { permission, error } = state;
  if (permission === null) return state;
  try {
    if (permission === 'authorized') {
      permissionedMethod();
    } else if (permission === 'undetermined' && permissionName !== 'notification') {
      const status = await permissionsLib.request(permissionName);
      if (status !== 'authorized') return { permission: status, error };
      permissionedMethod();
      return { permission: status, error: null };
    } else {
      await openSettings(props);
    }
    return { permission, error: null };
  } catch (failure) {
    return { permission, error: messageOf(failure) };
  }
}

async function openSettings(props: PermissionsFlowControllerProps): Promise<void> {
  const { settingsPromptTitle: title, settingsPromptDescription: description } = props;
  if (title && description) (props.openSettingsPrompt ?? showSettingsPrompt)(title, description);
  else await goToDeviceSettings();
}
