/*
 * Signs users up, confirms them by code, and signs them in by password or one-time code. Sign-up
 * stores an unconfirmed account together with its first code, and confirming sets the flag that
 * both ways of signing in demand. Codes are rows in the store, and both purposes share the steps
 * that create and consume them. Whoever signs up may not own the address, so an unconfirmed
 * account loses its password when someone else seems to claim it.
 */
import { randomBytes, randomInt, randomUUID, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import { limitConcurrency } from '../limitConcurrency';
import type { AccountRow } from '../store/rows';
import type { Store } from '../store/Store';

/** An error in Cognito's format. The app branches on `code`. */
export class IdentityError extends Error {
  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

export interface SignUp {
  username: string;
  password: string;
  attributes: Record<string, string>;
}

type Purpose = 'CONFIRM' | 'SIGN_IN';

/**
 * A row of the codes table. The code is valid strictly before endsAt, in milliseconds, and tries
 * counts the wrong inputs.
 */
interface Code {
  id: string;
  accountID: string;
  code: string;
  endsAt: number;
  tries: number;
}

const MINUTE = 60_000;
const CODE_TTL_MS = { CONFIRM: 24 * 60 * MINUTE, SIGN_IN: 5 * MINUTE };
const MAX_ATTEMPTS = { CONFIRM: 5, SIGN_IN: 3 };
/**
 * Applies per account, with both purposes counted together.
 */
const MAX_CODES_PER_15_MINUTES = 10;

const MAX_NAME_LENGTH = 254;

export const isEmail = (text: string): boolean =>
  text.length <= MAX_NAME_LENGTH && /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(text);

/** User-writable attributes. Excludes claims such as `sub` and groups. */
const ATTRIBUTE =
  /^(custom:\w+|address|birthdate|(family_|given_|middle_|nick)?name|gender|locale|picture|preferred_username|profile|website|zoneinfo)$/;

export function requireAttributes(attributes: object): void {
  const unknown = Object.keys(attributes).find((name) => !ATTRIBUTE.test(name));
  if (unknown === undefined) return;
  throw new IdentityError('InvalidParameterException', `The attribute ${unknown} cannot be written.`);
}

/**
 * A plus sign and 7 to 15 digits, the first of which is not 0.
 */
const isPhoneNumber = (text: string): boolean => /^\+[1-9]\d{6,14}$/.test(text);

/** The threads that hash also read files, so hashing gets only two of them. */
const hashPassword = limitConcurrency(2, promisify<string, string, number, ScryptOptions, Buffer>(scrypt));
/**
 * One hash takes about 128 * N * r bytes, which is 16 MiB. The stored hashes do not record these
 * numbers, so changing them would make existing passwords fail.
 */
const COST = { N: 2 ** 14, r: 8, p: 1 };

/**
 * A voided password splits into an empty hash, whose length differs from the 32 bytes computed, so
 * no input matches it. The length is compared first because timingSafeEqual throws on unequal
 * lengths.
 */
async function hasPassword({ passwordHash }: AccountRow, password: string): Promise<boolean> {
  const [salt = '', hash = ''] = passwordHash?.split(':') ?? [];
  const actual = await hashPassword(password, salt, 32, COST);
  const expected = Buffer.from(hash, 'hex');
  return actual.length === expected.length && timingSafeEqual(actual, expected);
}

/** Accounts and their verification codes. */
export class Accounts {
  constructor(private readonly store: Store) {}

  /** Finds an account by username, email address or phone number. */
  find(name: string): AccountRow | undefined {
    // Several accounts may match. A confirmed one wins, and among equals the one that has the name
    // as its username.
    return this.store.get<AccountRow>(
      `SELECT * FROM accounts WHERE username = :name OR email = :name OR phoneNumber = :name
       ORDER BY confirmed DESC, username = :name DESC LIMIT 1`,
      { name },
    );
  }

  get(id: string): AccountRow | undefined {
    return this.store.get<AccountRow>('SELECT * FROM accounts WHERE id = :id', { id });
  }

  async signUp({ username, password, attributes }: SignUp): Promise<AccountRow> {
    const { email, phone_number: phoneNumber, ...others } = attributes;
    if (!username || username.length > MAX_NAME_LENGTH || !(email || phoneNumber)) {
      throw new IdentityError(
        'InvalidParameterException',
        'A user name and an email address or a phone number are needed.',
      );
    }
    // The email address and phone number are taken out beforehand, because the attribute pattern
    // refuses them. They have their own checks below.
    requireAttributes(others);
    if (email && !isEmail(email)) {
      throw new IdentityError('InvalidParameterException', 'Invalid email address format.');
    }
    if (phoneNumber && !isPhoneNumber(phoneNumber)) {
      throw new IdentityError('InvalidParameterException', 'Invalid phone number format.');
    }
    // Accounts are looked up by all three, so a username must not be another user's email or phone.
    if ((isEmail(username) || isPhoneNumber(username)) && username !== email && username !== phoneNumber) {
      throw new IdentityError(
        'InvalidParameterException',
        'The username must match the email address or phone number.',
      );
    }
    if (password.length < 8) {
      throw new IdentityError('InvalidPasswordException', 'Password did not conform with policy: too short.');
    }
    const salt = randomBytes(16).toString('hex');
    const passwordHash = `${salt}:${(await hashPassword(password, salt, 32, COST)).toString('hex')}`;
    // The code confirms only the address that it is sent to. The other one is an attribute, which finds no account.
    const isByPhone = !email || username === phoneNumber;
    // With both given, the email address is used unless the username is the phone number.
    const address = isByPhone ? { phoneNumber } : { email };
    // The new password is hashed before this lookup on purpose: if nothing is found, no await lies
    // between here and the insert, so another request in this process cannot take the names in the
    // meantime. The same account may appear twice, which does no harm.
    const existing = [username, ...Object.values(address)].flatMap((name) => (name && this.find(name)) || []);
    for (const account of existing) {
      // Repeating a sign-up with the same password, as after a lost response, leaves the account
      // as it is. A different password suggests a second person, so the stored one can no longer
      // be relied on.
      if (!(await hasPassword(account, password))) this.voidUnconfirmedPassword(account);
    }
    if (existing.length > 0) throw new IdentityError('UsernameExistsException', 'User already exists');
    // Keeps an account from being stored without its code.
    return this.store.transaction(() => {
      const id = randomUUID();
      this.store.insert('accounts', {
        id,
        username,
        ...address,
        passwordHash,
        attributes: { ...others, ...(isByPhone ? { email } : { phone_number: phoneNumber }) },
        createdAt: this.store.time(),
      });
      const account = this.require(id);
      this.sendCode(account, 'CONFIRM');
      return account;
    });
  }

  confirm(name: string, input: string): void {
    const account = this.require(name);
    if (account.confirmed) {
      throw new IdentityError(
        'NotAuthorizedException',
        'User cannot be confirmed. Current status is CONFIRMED',
      );
    }
    // Only the newest unused code counts, so a resend replaces the earlier one.
    const code = this.newestCode(account, 'CONFIRM');
    if (!code || code.endsAt <= this.store.now()) {
      throw new IdentityError('ExpiredCodeException', 'Invalid code provided, please request a code again.');
    }
    // Checked before comparing, so after five wrong inputs even the right code is refused until a
    // new one is requested.
    if (code.tries >= MAX_ATTEMPTS.CONFIRM) {
      throw new IdentityError('TooManyFailedAttemptsException', 'Too many wrong codes. Request a new one.');
    }
    if (!this.consumeCode(code, input)) {
      throw new IdentityError(
        'CodeMismatchException',
        'Invalid verification code provided, please try again.',
      );
    }
    this.store.update('accounts', account.id, { confirmed: 1 });
  }

  resend(name: string): AccountRow {
    const account = this.require(name);
    if (account.confirmed) {
      throw new IdentityError('InvalidParameterException', 'User is already confirmed.');
    }
    this.sendCode(account, 'CONFIRM');
    return account;
  }

  async checkPassword(name: string, password: string): Promise<AccountRow> {
    const account = this.require(name);
    // The password comes first, so a caller with a wrong one is not told here that the account is
    // unconfirmed.
    if (!(await hasPassword(account, password))) {
      throw new IdentityError('NotAuthorizedException', 'Incorrect username or password.');
    }
    this.requireConfirmed(account);
    return account;
  }

  /** Sends a one-time code. Returns the account and the attempt ID. */
  startSignIn(name: string): { account: AccountRow; attempt: string } {
    const account = this.require(name);
    // Must come before the next check, which throws for exactly the accounts that this changes.
    this.voidUnconfirmedPassword(account);
    this.requireConfirmed(account);
    return { account, attempt: this.sendCode(account, 'SIGN_IN') };
  }

  /** Returns the account if the code is correct, or undefined if it is wrong and can be retried. */
  verifySignInCode(attempt: string, input: string): AccountRow | undefined {
    // Searches by attempt and not for the newest code, so starting a second sign-in does not
    // invalidate the first.
    const code = this.store.get<Code>(
      "SELECT * FROM codes WHERE id = :attempt AND purpose = 'SIGN_IN' AND NOT used",
      { attempt },
    );
    const account = code && this.get(code.accountID);
    if (!account || code.endsAt <= this.store.now()) {
      throw new IdentityError('NotAuthorizedException', 'Invalid session for the user, session is expired.');
    }
    if (this.consumeCode(code, input)) {
      // The password is valid for the first sign-in only: it may have been set by someone other than the
      // owner of the email address or phone number.
      this.store.update('accounts', account.id, { passwordHash: null });
      return account;
    }
    // The count was read before consumeCode raised it in the store, hence the + 1. On the third
    // wrong input it still reads 2, and 2 + 1 reaches the limit of 3.
    if (code.tries + 1 >= MAX_ATTEMPTS.SIGN_IN) {
      // Marking the code as used ends the attempt: further input no longer finds it and gets the
      // expired session error.
      this.store.run('UPDATE codes SET used = 1 WHERE id = :id', { id: code.id });
      throw new IdentityError('NotAuthorizedException', 'Incorrect username or password.');
    }
    return undefined;
  }

  /** Finds or creates the account for an email address verified by an identity provider. */
  findOrCreateVerified(email: string): AccountRow {
    const existing = this.find(email);
    if (existing) {
      // The provider has proved who owns the address, but not who chose the password, so an
      // unconfirmed account loses it. A confirmed account keeps its password.
      if (!existing.confirmed)
        this.store.update('accounts', existing.id, { confirmed: 1, passwordHash: null });
      // Read again, because the row in hand predates the update.
      return this.require(existing.id);
    }
    const id = randomUUID();
    // The username comes from the random ID, so it does not clash with a chosen name. The account
    // is still found by its email address.
    this.store.insert('accounts', {
      id,
      username: `google_${id}`,
      email,
      provider: 'GOOGLE',
      confirmed: 1,
      createdAt: this.store.time(),
    });
    return this.require(id);
  }

  /**
   * Accepts an ID as well as the names that find understands, and tries the ID first.
   */
  private require(name: string): AccountRow {
    const account = this.get(name) ?? this.find(name);
    if (!account) throw new IdentityError('UserNotFoundException', 'User does not exist.');
    return account;
  }

  /**
   * Call when someone else may be claiming an unconfirmed account. Its code will prove who owns the address, not who
   * set the password.
   */
  private voidUnconfirmedPassword({ id }: AccountRow): void {
    // The condition is part of the statement, so callers may pass a confirmed account, which stays
    // unchanged.
    this.store.run('UPDATE accounts SET passwordHash = NULL WHERE id = :id AND NOT confirmed', { id });
  }

  private requireConfirmed(account: AccountRow): void {
    if (!account.confirmed) {
      throw new IdentityError('UserNotConfirmedException', 'User is not confirmed.');
    }
  }

  private sendCode(account: AccountRow, purpose: Purpose): string {
    const now = this.store.now();
    // The window slides: used and expired codes count too, until they are 15 minutes old. With 10
    // codes in it, the eleventh is refused.
    const sent = this.store.get<{ count: number }>(
      'SELECT count(*) AS count FROM codes WHERE accountID = :accountID AND sentAt > :since',
      { accountID: account.id, since: now - 15 * MINUTE },
    );
    if ((sent?.count ?? 0) >= MAX_CODES_PER_15_MINUTES) {
      throw new IdentityError(
        'LimitExceededException',
        'Attempt limit exceeded, please try after some time.',
      );
    }
    const id = randomUUID();
    // randomInt gives 0 to 999999, and padding keeps six digits, so 42 is stored as "000042".
    // Codes are compared as text, so the zeros matter.
    this.store.run(
      `INSERT INTO codes (id, accountID, purpose, code, sentTo, sentAt, endsAt)
       VALUES (:id, :accountID, :purpose, :code, :sentTo, :sentAt, :endsAt)`,
      {
        id,
        accountID: account.id,
        purpose,
        code: String(randomInt(1_000_000)).padStart(6, '0'),
        sentTo: account.email ?? account.phoneNumber ?? account.username,
        sentAt: now,
        endsAt: now + CODE_TTL_MS[purpose],
      },
    );
    return id;
  }

  private newestCode(account: AccountRow, purpose: Purpose): Code | undefined {
    // The rowid decides between codes sent in the same millisecond.
    return this.store.get<Code>(
      `SELECT * FROM codes WHERE accountID = :accountID AND purpose = :purpose AND NOT used
       ORDER BY sentAt DESC, rowid DESC LIMIT 1`,
      { accountID: account.id, purpose },
    );
  }

  /** Consumes the code if the input matches; otherwise counts a failed attempt. */
  private consumeCode(code: Code, input: string): boolean {
    const matches = code.code === input.trim();
    // Changes only the stored row. The code object that the caller holds keeps its old count.
    this.store.run(`UPDATE codes SET ${matches ? 'used = 1' : 'tries = tries + 1'} WHERE id = :id`, {
      id: code.id,
    });
    return matches;
  }
}
