const SYMBOLS = /[~!@#$%^&*()+={}|;:<>?/[\]\\]/;
/** Pictures, and characters that draw nothing: nobody could type such a name to find its owner. */
const UNREADABLE = /[\p{Cc}\p{Co}\p{Extended_Pictographic}]/u;

/** What may be typed as a name. An empty name is one that is still missing, not a wrong one. */
export const SignupValidators = {
  name: (text: string): boolean =>
    text === '' ||
    (text.trim() !== '' && !SYMBOLS.test(text) && !/\s{2}/.test(text) && !UNREADABLE.test(text)),
  username: (text: string): boolean => /^[A-Za-z0-9_-]+$/.test(text),
};
