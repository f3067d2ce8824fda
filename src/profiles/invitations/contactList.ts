import { getFullName as joinNames } from '#/accounts/getFullName';
import type { Contact } from '#/platform/contacts/types';

/** @public */
export const getFullName = ({ givenName, familyName }: Contact): string => joinNames(givenName, familyName);

export const getPhoneNumber = ({ phoneNumbers }: Contact): string | null =>
  phoneNumbers?.find(({ number }) => number)?.number ?? null;

export const getDisplayedName = (contact: Contact): string =>
  getFullName(contact) || getPhoneNumber(contact) || '';

/** Returns the contacts that have a phone number: those with a name by name, then the others by number. */
export function sortAndFilterContacts(contacts: readonly Contact[]): Contact[] {
  const named: { key: string; contact: Contact }[] = [];
  const unnamed: typeof named = [];
  for (const contact of contacts) {
    const number = getPhoneNumber(contact);
    if (!number) continue;
    const name = getFullName(contact).toLowerCase();
    (name ? named : unnamed).push({ key: name || number, contact });
  }
  const { compare } = new Intl.Collator();
  return [named, unnamed].flatMap((group) =>
    group.sort((a, b) => compare(a.key, b.key)).map(({ contact }) => contact),
  );
}
