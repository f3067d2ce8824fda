import { sampleUsers } from './users';

/** 555-0100 to 555-0199 are reserved for fiction. */
const phoneNumbers = (index: number) => [{ number: `+1202555${String(100 + index).padStart(4, '0')}` }];

/** The contacts of the app in a browser: the sample accounts, one without a name and one without a number. */
export const addressBook = [
  ...sampleUsers.map(({ name }, index) => ({ givenName: name, phoneNumbers: phoneNumbers(index) })),
  { phoneNumbers: phoneNumbers(99) },
  { givenName: 'Front Desk', phoneNumbers: [] },
];
