const SYMBOLS = /[~!@#$%^&*()+={}|;:<>?/[\]\\]/;
/** Emoji and invisible characters, which would make a name impossible to search for. */
const UNSEARCHABLE = /[\p{Cc}\p{Co}\p{Extended_Pictographic}]/u;

/** Name validators. An empty name counts as missing, not as invalid. */
export const SignupValidators = {
  name: (text: string): boolean =>
    text === '' ||
    (text.trim() !== '' && !SYMBOLS.test(text) && !/\s{2}/.test(text) && !UNSEARCHABLE.test(text)),
  username: (text: string): boolean => /^[A-Za-z0-9_-]+$/.test(text),
};
