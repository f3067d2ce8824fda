export interface PhoneNumbers {
  /** A number as it is usually written, however much of it there is. Only a "+" tells the country. */
  asTyped(text: string): string;
  /** "+14155550123": the form in which services know a number. A text that is no number keeps its digits. */
  toE164(text: string): string;
  /** Two letters, as soon as the number tells them. */
  country(text: string): string | undefined;
  /** "+1": what numbers of a country begin with, nothing for an unknown one. */
  callingCode(country: string): string | undefined;
}
