export interface PhoneNumbers {
  /** Formats a partial or complete number. The country is detected only from a leading "+". */
  asTyped(text: string): string;
  /** Formats as E.164, such as "+14155550123". Unparsable input is reduced to its digits. */
  toE164(text: string): string;
  /**
   * Whether a number in E.164 format is as long as its country's numbers. Countries open new ranges, so the digits are
   * not checked.
   */
  isComplete(e164: string): boolean;
  /** The two-letter country code, once the number determines it. */
  country(text: string): string | undefined;
  /** A country's calling code, such as "+1"; undefined for an unknown country. */
  callingCode(country: string): string | undefined;
}
