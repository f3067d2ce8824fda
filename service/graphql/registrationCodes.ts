import type { RegistrationCodeFilters } from '#/data/schema';
import { invalid } from '../errors';
import type { Processing } from '../processing/Processing';
import { notify } from '../store/notify';
import type { RegistrationCodeRow, UserRow } from '../store/rows';
import type { Connection } from './Connection';
import type { Context, Resolvers } from './Context';

const find = (context: Context, id: string) =>
  context.store.get<RegistrationCodeRow>('SELECT * FROM registrationCodes WHERE id = :id', { id });

/** More codes can be requested once all existing ones have been shared. */
function requestStatus({ store, viewer }: Context): string {
  const { codesRequested } = store.get<UserRow>('SELECT * FROM users WHERE id = :viewer', { viewer }) ?? {};
  if (codesRequested) return 'REQUESTED';
  const unshared = store.get(
    "SELECT 1 FROM registrationCodes WHERE ownerID = :viewer AND shareStatus = 'NOT_SHARED'",
    { viewer },
  );
  return unshared ? 'NOT_REQUESTABLE' : 'REQUESTABLE';
}

export const registrationCodeResolvers = (processing: Processing): Resolvers => ({
  Query: {
    getRegistrationCodes(_: unknown, { filters }: { filters: RegistrationCodeFilters }, context) {
      context.requireViewer();
      const codes: Connection<RegistrationCodeRow> = context.list(
        {
          columns: 'r.*',
          from: 'registrationCodes r WHERE r.ownerID = :viewer',
          order: 'r.createdAt',
          id: 'r.id',
          newestFirst: false,
        },
        filters,
      );
      return Object.assign(codes, { moreCodesRequestStatus: requestStatus(context) });
    },

    isUnusedRegistrationCode(_: unknown, { id }: { id: string }, context) {
      const code = find(context, id.trim());
      return code !== undefined && code.usedByID === null && code.usedAt === null;
    },
  },

  Mutation: {
    claimRegistrationCode(_: unknown, { registrationCode }: { registrationCode: string }, context) {
      const { store } = context;
      const viewer = context.requireViewer();
      const code = find(context, registrationCode.trim());
      if (!code) throw invalid('There is no such invitation code.');
      if (code.usedByID === viewer) return code;
      if (code.usedAt) throw invalid('This invitation code has been used.');
      if (code.ownerID === viewer) throw invalid('This invitation code is your own.');
      store.update('registrationCodes', code.id, {
        usedByID: viewer,
        usedAt: store.time(),
        shareStatus: 'SHARED',
      });
      if (code.ownerID) {
        notify(store, {
          to: code.ownerID,
          from: viewer,
          topic: 'REGISTRATION_CODE_CLAIMED',
          itemType: 'RegistrationCode',
          itemID: code.id,
        });
      }
      return find(context, code.id);
    },

    shareRegistrationCode(_: unknown, { registrationCode }: { registrationCode: string }, context) {
      const viewer = context.requireViewer();
      const code = find(context, registrationCode);
      if (!code || code.ownerID !== viewer) throw invalid('You have no such invitation code.');
      context.store.update('registrationCodes', code.id, { shareStatus: 'SHARED' });
      return find(context, code.id);
    },

    requestMoreRegistrationCodes(_: unknown, __: unknown, context) {
      const viewer = context.requireViewer();
      if (requestStatus(context) === 'NOT_REQUESTABLE') throw invalid('Share the codes that you have first.');
      context.store.update('users', viewer, { codesRequested: 1 });
      processing.scheduleWork();
      return 'REQUESTED';
    },
  },

  RegistrationCode: {
    usedBy: ({ usedByID }: RegistrationCodeRow, _, context) => context.user(usedByID),
  },
});
