export interface Contact {
  givenName?: string | null;
  familyName?: string | null;
  phoneNumbers?: readonly { number?: string | null }[] | null;
}

/** The device's address book. Reading it needs the "contacts" permission. */
export interface Contacts {
  /** False in a browser, except with the local service's sample address book. */
  isAvailable(): boolean;
  /** Reads all contacts, without photos. */
  getAll(): Promise<Contact[]>;
}
