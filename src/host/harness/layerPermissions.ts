import {
  createLayerSettings,
  type FlagsManager,
  type LayerSettings,
  type SpaceCtx,
  type UserConfig,
} from '#/runtime';

const EMPLOYEES = 'Employees';

/** Adds the user's permissions and the room transport to a layer's settings. */
export function withPermissions(
  baseSettings: LayerSettings | null | undefined,
  user: UserConfig | null | undefined,
  space: Pick<SpaceCtx, 'creatorID'>,
  flags: ReturnType<FlagsManager['getValues']>,
): LayerSettings {
  const settings = createLayerSettings(baseSettings ?? {});
  const hasID = user?.id !== undefined && user.id !== null;
  const isEmployee = user?.groups?.has(EMPLOYEES) ?? false;
  const canEdit =
    settings.canEdit || (hasID && user.id === space.creatorID) || (isEmployee && Boolean(flags.useQuorvel));
  return {
    ...settings,
    canEdit,
    isAuthenticated: hasID && user.userName !== undefined && user.userName !== null,
    isEmployee,
    editMode: settings.editMode && canEdit,
    relayNetworkTransportIP: flags.enableRelayNetworkTransport
      ? String(flags.relayNetworkTransportIP ?? '')
      : '',
    useSecureRelayNetworkTransportIP: Boolean(flags.useSecureRelayNetworkTransportIP),
  };
}
