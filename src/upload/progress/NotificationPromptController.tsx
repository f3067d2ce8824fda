import { type ReactNode, useContext } from 'react';
import { PermissionsFlowController } from '#/core/device/PermissionsFlowController';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { ModalController } from '#/ui/appKit/ModalController';
import { useShouldShowNotifLink } from '../prompts/useShouldShowNotifLink';

export interface NotificationPrompt {
  showNotifLink: boolean;
  isModalOpen: boolean;
  toggleIsOpen(): void;
  /** Opens the device settings, unless notifications are on. */
  callPermissionedMethod(): unknown;
}

const noop = () => {};

/** The state of the link and the prompt that offer to turn on notifications. */
export function NotificationPromptController({
  defaultOpen,
  children,
}: {
  defaultOpen?: boolean;
  children(prompt: NotificationPrompt): ReactNode;
}) {
  const analytics = useContext(AnalyticsContext);
  const showNotifLink = useShouldShowNotifLink();
  return (
    <PermissionsFlowController permissionName="notification" permissionedMethod={noop}>
      {({ callPermissionedMethod }) => (
        <ModalController modalName="FTUENotificationModal" analytics={analytics} defaultOpen={defaultOpen}>
          {({ isOpen, toggleIsOpen }) =>
            children({ showNotifLink, isModalOpen: isOpen, toggleIsOpen, callPermissionedMethod })
          }
        </ModalController>
      )}
    </PermissionsFlowController>
  );
}
