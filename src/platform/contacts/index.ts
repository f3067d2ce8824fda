import { Fields, getContactsAsync } from 'expo-contacts/legacy';
import type { Contacts } from './types';

export const contacts: Contacts = {
  isAvailable: () => true,
  async getAll() {
    const { data } = await getContactsAsync({
      fields: [Fields.FirstName, Fields.LastName, Fields.PhoneNumbers],
    });
    return data.map(({ firstName, lastName, phoneNumbers }) => ({
      givenName: firstName,
      familyName: lastName,
      phoneNumbers,
    }));
  },
};
