import { type ReactNode, useState } from 'react';
import { PermissionsFlowController } from '#/core/device/PermissionsFlowController';
import { messageOf } from '#/core/messageOf';
import { contacts as contactsLib } from '#/platform/contacts';
import type { Contact } from '#/platform/contacts/types';
import { sortAndFilterContacts } from './contactList';

export interface ContactsState {
  /** Null until they have been read. */
  contacts: Contact[] | null;
  error: string | null;
  hasContactsLib: boolean;
  /** Requests the permission if necessary, then reads the contacts. */
  getAllContacts(): void;
}

/** Reads the contacts, immediately if the permission is already granted. */
export function ContactsController({ children }: { children(state: ContactsState): ReactNode }) {
  const [contacts, setContacts] = useState<Contact[] | null>(null);
  const [error, setError] = useState<string | null>(null);
  const hasContactsLib = contactsLib.isAvailable();

  async function read() {
    if (!hasContactsLib) return;
    try {
      setContacts(sortAndFilterContacts(await contactsLib.getAll()));
      setError(null);
    } catch (failure) {
      setError(messageOf(failure));
    }
  }

  return (
    <PermissionsFlowController
      permissionName="contacts"
      permissionedMethod={read}
      callPermissionMethodOnMount
      settingsPromptTitle="Contacts Permissions"
      settingsPromptDescription="Please enable contacts permissions in your settings for Plenoro to be able to find friends you can invite"
    >
      {(flow) =>
        children({
          contacts,
          error: error ?? flow.error,
          hasContactsLib,
          getAllContacts: flow.callPermissionedMethod,
        })
      }
    </PermissionsFlowController>
  );
}
