import { randomBytes, randomInt, randomUUID, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import type { AccountRow } from '../store/rows';
import type { Store } from '../store/Store';

/** A refusal in the words of the identity service; `code` tells the app which one it is. */
export class IdentityFailure extends Error {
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

interface Code {
  id: string;
  accountID: string;
  code: string;
  endsAt: number;
  tries: number;
}

const MINUTE = 60_000;
const CODE_LIFE = { CONFIRM: 24 * 60 * MINUTE, SIGN_IN: 5 * MINUTE };
const TRIES = { CONFIRM: 5, SIGN_IN: 3 };
const CODES_IN_A_QUARTER = 10;

const LONGEST_NAME = 254;

export const isEmail = (text: string): boolean =>
  text.length <= LONGEST_NAME && /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(text);

/** What people may tell about themselves. Their groups and the like are not theirs to say. */
const ATTRIBUTE =
  /^(custom:\w+|address|birthdate|(family_|given_|middle_|nick)?name|gender|locale|picture|preferred_username|profile|website|zoneinfo)$/;

export function requireAttributes(attributes: object): void {
  const unknown = Object.keys(attributes).find((name) => !ATTRIBUTE.test(name));
  if (unknown === undefined) return;
  throw new IdentityFailure('InvalidParameterException', `The attribute ${unknown} cannot be written.`);
}

const isPhoneNumber = (text: string): boolean => /^\+[1-9]\d{6,14}$/.test(text);

const hashPassword = promisify<string, string, number, ScryptOptions, Buffer>(scrypt);
const COST = { N: 2 ** 14, r: 8, p: 1 };

/** The people who can sign in, and the codes that prove who they are. */
export class Accounts {
  constructor(private readonly store: Store) {}

  /** By user name, e-mail address or phone number. */
  find(name: string): AccountRow | undefined {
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
    if (!username || username.length > LONGEST_NAME || !(email || phoneNumber)) {
      throw new IdentityFailure(
        'InvalidParameterException',
        'A user name and an e-mail address or a phone number are needed.',
      );
    }
    requireAttributes(others);
    if (email && !isEmail(email)) {
      throw new IdentityFailure('InvalidParameterException', 'Invalid email address format.');
    }
    if (phoneNumber && !isPhoneNumber(phoneNumber)) {
      throw new IdentityFailure('InvalidParameterException', 'Invalid phone number format.');
    }
    // People are found by all three, so nobody may take the address of somebody else for a name.
    if ((isEmail(username) || isPhoneNumber(username)) && username !== email && username !== phoneNumber) {
      throw new IdentityFailure(
        'InvalidParameterException',
        'The user name is the address of somebody else.',
      );
    }
    if (password.length < 8) {
      throw new IdentityFailure(
        'InvalidPasswordException',
        'Password did not conform with policy: too short.',
      );
    }
    const salt = randomBytes(16).toString('hex');
    const passwordHash = `${salt}:${(await hashPassword(password, salt, 32, COST)).toString('hex')}`;
    return this.store.transaction(() => {
      if ([username, email, phoneNumber].some((name) => name && this.find(name))) {
        throw new IdentityFailure('UsernameExistsException', 'User already exists');
      }
      const id = randomUUID();
      this.store.insert('accounts', {
        id,
        username,
        email,
        phoneNumber,
        passwordHash,
        attributes: others,
        createdAt: this.store.time(),
      });
      const account = this.require(id);
      this.sendCode(account, 'CONFIRM');
      return account;
    });
  }

  confirm(name: string, answer: string): void {
    const account = this.require(name);
    if (account.confirmed) {
      throw new IdentityFailure(
        'NotAuthorizedException',
        'User cannot be confirmed. Current status is CONFIRMED',
      );
    }
    const code = this.newestCode(account, 'CONFIRM');
    if (!code || code.endsAt <= this.store.now()) {
      throw new IdentityFailure(
        'ExpiredCodeException',
        'Invalid code provided, please request a code again.',
      );
    }
    if (code.tries >= TRIES.CONFIRM) {
      throw new IdentityFailure('TooManyFailedAttemptsException', 'Too many wrong codes. Request a new one.');
    }
    if (!this.use(code, answer)) {
      throw new IdentityFailure(
        'CodeMismatchException',
        'Invalid verification code provided, please try again.',
      );
    }
    this.store.update('accounts', account.id, { confirmed: 1 });
  }

  resend(name: string): AccountRow {
    const account = this.require(name);
    if (account.confirmed) {
      throw new IdentityFailure('InvalidParameterException', 'User is already confirmed.');
    }
    this.sendCode(account, 'CONFIRM');
    return account;
  }

  async checkPassword(name: string, password: string): Promise<AccountRow> {
    const account = this.require(name);
    const [salt = '', known = ''] = account.passwordHash?.split(':') ?? [];
    const given = await hashPassword(password, salt, 32, COST);
    const right = Buffer.from(known, 'hex');
    if (given.length !== right.length || !timingSafeEqual(given, right)) {
      throw new IdentityFailure('NotAuthorizedException', 'Incorrect username or password.');
    }
    this.requireConfirmed(account);
    return account;
  }

  /** Sends a one-time code. The answer names the attempt. */
  startSignIn(name: string): { account: AccountRow; attempt: string } {
    const account = this.require(name);
    this.requireConfirmed(account);
    return { account, attempt: this.sendCode(account, 'SIGN_IN') };
  }

  /** The account when the code is right, nothing when it is wrong and may be tried again. */
  answerSignIn(attempt: string, answer: string): AccountRow | undefined {
    const code = this.store.get<Code>(
      "SELECT * FROM codes WHERE id = :attempt AND purpose = 'SIGN_IN' AND NOT used",
      { attempt },
    );
    const account = code && this.get(code.accountID);
    if (!account || code.endsAt <= this.store.now()) {
      throw new IdentityFailure(
        'NotAuthorizedException',
        'Invalid session for the user, session is expired.',
      );
    }
    if (this.use(code, answer)) {
      // A password serves the first sign-in only. Somebody else may have set it before the owner of the address came.
      this.store.update('accounts', account.id, { passwordHash: null });
      return account;
    }
    if (code.tries + 1 >= TRIES.SIGN_IN) {
      this.store.run('UPDATE codes SET used = 1 WHERE id = :id', { id: code.id });
      throw new IdentityFailure('NotAuthorizedException', 'Incorrect username or password.');
    }
    return undefined;
  }

  /** The account of an e-mail address that somebody else has vouched for. */
  vouchedFor(email: string): AccountRow {
    const known = this.find(email);
    if (known) {
      if (!known.confirmed) this.store.update('accounts', known.id, { confirmed: 1, passwordHash: null });
      return this.require(known.id);
    }
    const id = randomUUID();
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

  private require(name: string): AccountRow {
    const account = this.get(name) ?? this.find(name);
    if (!account) throw new IdentityFailure('UserNotFoundException', 'User does not exist.');
    return account;
  }

  private requireConfirmed(account: AccountRow): void {
    if (!account.confirmed) {
      throw new IdentityFailure('UserNotConfirmedException', 'User is not confirmed.');
    }
  }

  private sendCode(account: AccountRow, purpose: Purpose): string {
    const now = this.store.now();
    const sent = this.store.get<{ count: number }>(
      'SELECT count(*) AS count FROM codes WHERE accountID = :accountID AND sentAt > :since',
      { accountID: account.id, since: now - 15 * MINUTE },
    );
    if ((sent?.count ?? 0) >= CODES_IN_A_QUARTER) {
      throw new IdentityFailure(
        'LimitExceededException',
        'Attempt limit exceeded, please try after some time.',
      );
    }
    const id = randomUUID();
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
        endsAt: now + CODE_LIFE[purpose],
      },
    );
    return id;
  }

  private newestCode(account: AccountRow, purpose: Purpose): Code | undefined {
    return this.store.get<Code>(
      `SELECT * FROM codes WHERE accountID = :accountID AND purpose = :purpose AND NOT used
       ORDER BY sentAt DESC, rowid DESC LIMIT 1`,
      { accountID: account.id, purpose },
    );
  }

  /** Spends the code when the answer is right, and counts the try when it is not. */
  private use(code: Code, answer: string): boolean {
    const right = code.code === answer.trim();
    this.store.run(`UPDATE codes SET ${right ? 'used = 1' : 'tries = tries + 1'} WHERE id = :id`, {
      id: code.id,
    });
    return right;
  }
}
