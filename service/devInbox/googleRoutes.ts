import { readFileSync } from 'node:fs';
import { forbidden, invalid } from '../errors';
import { readJson, stringOf } from '../http/body';
import { html, json } from '../http/HttpResponse';
import type { Routes } from '../http/Router';
import { type Accounts, isEmail } from '../identity/Accounts';
import type { Tokens } from '../identity/Tokens';
import type { Store } from '../store/Store';
import { sameOriginOnly } from './sameOriginOnly';

const page = readFileSync(new URL('./google.html', import.meta.url), 'utf8');

/** A mock of Google Sign-In: the user picks an email address and the app gets its tokens. */
export function googleRoutes(store: Store, accounts: Accounts, tokens: Tokens): Routes {
  return {
    'GET /identity/google': sameOriginOnly(() => html(page)),

    'GET /identity/google/people': sameOriginOnly(() =>
      json(
        store.all(
          `SELECT a.email, u.username, u.firstName, u.lastName, u.profileUrl FROM accounts a
           JOIN users u ON u.id = a.id WHERE a.confirmed AND a.email IS NOT NULL ORDER BY a.createdAt, a.email`,
        ),
      ),
    ),

    'POST /identity/google': sameOriginOnly(async ({ request }) => {
      const email = stringOf((await readJson(request)).email)
        .trim()
        .toLowerCase();
      if (!isEmail(email)) throw invalid('This is not an email address.');
      const account = accounts.findOrCreateVerified(email);
      return json({ ...(await tokens.startSession(account)), user: { id: account.id, email } });
    }),

    async 'POST /identity/google/refresh'({ request }) {
      const fresh = await tokens.refresh(stringOf((await readJson(request)).refreshToken));
      if (!fresh) throw forbidden('This sign-in has ended.');
      return json(fresh);
    },

    async 'POST /identity/google/revoke'({ request }) {
      tokens.revoke(stringOf((await readJson(request)).refreshToken));
      return json({});
    },
  };
}
