import { randomBytes } from 'node:crypto';
import type { FollowSuggestionsFilters, UserFilters, UserInput, UserSearchFilters } from '#/data/schema';
import { invalid } from '../errors';
import type { RemoveAccount } from '../identity/removeAccount';
import { containsPattern, searchTerm } from '../store/containsPattern';
import type { ListQuery } from '../store/list';
import type { AccountRow, UserRow } from '../store/rows';
import { type Context, type Resolver, type Resolvers, type UserNode, userColumns } from './Context';
import { payload, userError } from './payload';

/** Limited to the characters that a mention can contain. */
const USERNAME = /^[a-z0-9_-]{1,50}$/i;
const MAX_TEXT_LENGTH = 1000;

/** Followers or followed users, oldest subscription first. */
const follows = (self: 'creatorID' | 'objectID', other: 'creatorID' | 'objectID'): Resolver =>
  ((user: UserNode, { filters }: { filters?: UserFilters | null }, context) =>
    context.list<UserNode>(
      {
        columns: userColumns,
        from: `subscriptions b JOIN users u ON u.id = b.${other} WHERE b.target = 'USER' AND b.${self} = :userID`,
        params: { userID: user.id },
        order: 'b.createdAt',
        id: 'b.id',
        newestFirst: false,
      },
      filters ?? {},
    )) satisfies (user: UserNode, args: { filters?: UserFilters | null }, context: Context) => unknown;

/** Resolves a private field: null for everyone but the user it belongs to. */
const ownOnly =
  (read: (user: UserNode, context: Context) => unknown) => (user: UserNode, _: unknown, context: Context) =>
    user.id === context.viewer ? read(user, context) : null;

const accountOf = (context: Context) =>
  context.store.get<AccountRow>('SELECT * FROM accounts WHERE id = :id', { id: context.viewer });

const search = (text: string): ListQuery => ({
  columns: userColumns,
  from: `users u WHERE u.username IS NOT NULL
    AND concat_ws(' ', u.username, u.firstName, u.lastName) GLOB :pattern`,
  params: { text, pattern: containsPattern(text) },
  // Username prefix matches come first.
  order: "(CASE WHEN instr(lower(u.username), lower(:text)) = 1 THEN '0' ELSE '1' END || lower(u.username))",
  id: 'u.id',
  newestFirst: false,
});

/** The app sends UTC as "YYYY-MM-DD HH:mm" or as an HTTP date. */
function readDate(text: string): string | undefined {
  const time = Date.parse(/^\d{4}-\d\d-\d\d \d\d:\d\d$/.test(text) ? `${text.replace(' ', 'T')}Z` : text);
  return Number.isNaN(time) ? undefined : new Date(time).toISOString();
}

export const userResolvers = (removeAccount: RemoveAccount): Resolvers => ({
  Query: {
    me: (_: unknown, __: unknown, context) => context.user(context.requireViewer()),

    getUsers: (_: unknown, { filters }: { filters?: UserFilters | null }, context) =>
      context.list<UserNode>(
        {
          columns: userColumns,
          from: 'users u WHERE u.id IN (SELECT value FROM json_each(:ids))',
          params: { ids: JSON.stringify(filters?.ids ?? []) },
          order: 'u.createdAt',
          id: 'u.id',
          newestFirst: false,
        },
        filters ?? {},
      ),

    userSearch: (_: unknown, { filters }: { filters: UserSearchFilters }, context) =>
      context.list<UserNode>(search(searchTerm(filters.text)), filters),

    getFollowSuggestions: (_: unknown, { filters }: { filters: FollowSuggestionsFilters }, context) =>
      context.list<UserNode>(
        {
          columns: userColumns,
          from: `users u WHERE u.username IS NOT NULL AND u.id != :viewer AND NOT EXISTS
            (SELECT 1 FROM subscriptions WHERE objectID = u.id AND creatorID = :viewer)`,
          order: 'u.followerCount',
          id: 'u.id',
          newestFirst: true,
        },
        filters,
      ),

    generateReferralCode(_: unknown, __: unknown, context) {
      const id = context.requireViewer();
      const existing = context.user(id)?.referralCode;
      if (existing) return existing;
      const referralCode = randomBytes(5).toString('hex');
      context.store.update('users', id, { referralCode });
      return referralCode;
    },
  },

  Mutation: {
    userUpdate(_: unknown, { input }: { input: UserInput | null }, context) {
      const { store } = context;
      const id = context.requireViewer();
      const { referralCode, announcementAcknowledgedDate: date, profileUrl, ...fields } = input ?? {};
      const changes: Partial<UserRow> = {
        ...fields,
        marketingOptIn: fields.marketingOptIn === undefined ? undefined : Number(fields.marketingOptIn),
      };

      if (fields.username !== undefined) {
        const username = fields.username?.trim() ?? '';
        if (!USERNAME.test(username)) {
          return userError('username', 'A user name holds letters, digits, "-" and "_" only.');
        }
        if (store.get('SELECT 1 FROM users WHERE username = :username AND id != :id', { username, id })) {
          return userError('username', 'unique constraint error');
        }
        changes.username = username;
      }
      const tooLong = Object.entries({ ...fields, profileUrl }).find(
        ([, value]) => String(value).length > MAX_TEXT_LENGTH,
      );
      if (tooLong) return userError(tooLong[0], 'This text is too long.');
      if (profileUrl !== undefined) {
        changes.profileUrl = profileUrl?.replace(context.origin, '');
        if (changes.profileUrl && !/^(\/(?!\/)|https?:\/\/)/.test(changes.profileUrl)) {
          return userError('profileUrl', 'This is not an image URL.');
        }
      }
      if (date !== undefined) {
        changes.announcementAcknowledgedDate = date && readDate(date);
        if (date && !changes.announcementAcknowledgedDate) {
          return userError('announcementAcknowledgedDate', 'This is not a date.');
        }
      }
      if (referralCode && !context.user(id)?.referredBy) {
        const referrer = store.get<{ id: string }>(
          'SELECT id FROM users WHERE referralCode = :referralCode',
          {
            referralCode,
          },
        );
        if (referrer && referrer.id !== id) changes.referredBy = referrer.id;
      }
      store.update('users', id, changes);
      context.evictUser(id);
      const user = context.user(id);
      if (!user) throw invalid('There is no such user.');
      return payload(user);
    },

    harakiri(_: unknown, __: unknown, context) {
      removeAccount(context.requireViewer());
      return true;
    },
  },

  User: {
    profileUrl: ({ profileUrl }: UserNode, _, context) => context.url(profileUrl),
    email: ownOnly((_, context) => accountOf(context)?.email),
    phoneNumber: ownOnly((_, context) => accountOf(context)?.phoneNumber),
    marketingOptIn: ownOnly(({ marketingOptIn }) => marketingOptIn),
    birthday: ownOnly(({ birthday }) => birthday),
    followers: follows('objectID', 'creatorID'),
    following: follows('creatorID', 'objectID'),
  },
});
