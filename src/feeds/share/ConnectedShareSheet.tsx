import { PermissionsFlowController } from '#/core/device/PermissionsFlowController';
import { device } from '#/platform/device';
import { SpaceShareController, type SpaceShareSheetProps } from './SpaceShareController';
import { SpaceSharePresentational } from './SpaceSharePresentational';

const noop = () => {};

/** Joins the share sheet's controller, its view and the photo permission. */
export function ConnectedShareSheet(props: SpaceShareSheetProps) {
  const [title, resource] =
    device.os === 'ios' ? ['Photo Permissions', 'photo library'] : ['Storage Permissions', 'storage'];
  return (
    <PermissionsFlowController
      permissionName="photo"
      permissionedMethod={noop}
      settingsPromptTitle={title}
      settingsPromptDescription={`Plenoro needs access to your ${resource} to save videos. Please allow access in your settings.`}
    >
      {({ callPermissionedMethod }) => (
        <SpaceShareController {...props} callPermissionedMethod={callPermissionedMethod}>
          {(state) => <SpaceSharePresentational {...state} />}
        </SpaceShareController>
      )}
    </PermissionsFlowController>
  );
}
