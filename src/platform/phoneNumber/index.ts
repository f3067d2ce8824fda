import {
  AsYouType,
  getCountryCallingCode,
  isSupportedCountry,
  parsePhoneNumberFromString,
} from 'libphonenumber-js/min';
import type { PhoneNumbers } from './types';

export const phoneNumbers: PhoneNumbers = {
  asTyped: (text) => new AsYouType().input(text),
  toE164: (text) => parsePhoneNumberFromString(text)?.format('E.164') ?? text.replace(/[^+\d]/g, ''),
  isComplete: (e164) => parsePhoneNumberFromString(e164)?.isPossible() ?? false,
  country(text) {
    const typed = new AsYouType();
    typed.input(text);
    return typed.getCountry();
  },
  callingCode: (country) => (isSupportedCountry(country) ? `+${getCountryCallingCode(country)}` : undefined),
};
