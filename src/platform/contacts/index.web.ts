import type { Contacts } from './types';

/** Only the local build sets this. */
const ADDRESS_BOOK_URL = process.env.EXPO_PUBLIC_ADDRESS_BOOK_URL ?? '';

export const contacts: Contacts = {
  isAvailable: () => ADDRESS_BOOK_URL !== '',
  async getAll() {
    const response = await fetch(ADDRESS_BOOK_URL);
    if (!response.ok) throw new Error('Your contacts could not be read.');
    return response.json();
  },
};
