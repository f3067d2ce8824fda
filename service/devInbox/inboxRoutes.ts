import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { invalid } from '../errors';
import { readJson, stringOf } from '../http/body';
import { EventStream } from '../http/EventStream';
import { file } from '../http/file';
import { html, json, text } from '../http/HttpResponse';
import { pathWithin } from '../http/pathWithin';
import type { Handler, RouteContext, Routes } from '../http/Router';
import type { Switches } from '../processing/Processing';
import { addressBook } from '../seed/addressBook';
import { withAnnouncement } from '../seed/announcements';
import type { FeedRanking } from '../store/FeedRanking';
import type { Store } from '../store/Store';
import { IS_PUBLIC } from '../store/spaces';
import { sameOriginOnly } from './sameOriginOnly';

const readText = (name: string) => readFileSync(new URL(name, import.meta.url), 'utf8');
const page = readText('inbox.html');
const styles = readText('font.css') + readText('page.css');
const fontFolder = fileURLToPath(new URL('../../node_modules/@expo-google-fonts/barlow', import.meta.url));

/**
 * The dev inbox, which replaces a deployment's external services: verification codes, feature flags, push
 * notifications, deep links, and switches that trigger rare states.
 */
export function inboxRoutes(
  store: Store,
  switches: Switches,
  ranking: FeedRanking,
  onRightsLost: () => void,
): Routes {
  const flagEvents = new EventStream();
  const pushEvents = new EventStream();
  const flags = (): Record<string, unknown> => JSON.parse(store.setting('flags', () => '{}'));
  const saveFlags = (changed: Record<string, unknown>) => {
    store.setSetting('flags', JSON.stringify(changed));
    flagEvents.send(changed);
  };

  const guarded = (handle: (call: RouteContext) => unknown): Handler =>
    sameOriginOnly(async (call) => json((await handle(call)) ?? {}));

  return {
    'GET /flags': () => json(flags()),
    'GET /flags/events': () => flagEvents.subscribe(flags()),
    'GET /push/events': () => pushEvents.subscribe(),

    'GET /inbox': sameOriginOnly(() => html(page)),
    'GET /inbox/page.css': () => text(styles, 'text/css'),
    'GET /inbox/fonts/:style': ({ request, params: { style } }) =>
      file(request, pathWithin(fontFolder, `${style}/Barlow_${style}.ttf`)),

    'GET /inbox/state': guarded(() => ({
      codes: store.all(
        `SELECT sentTo, code, purpose, sentAt, endsAt FROM codes WHERE NOT used AND endsAt > :now
         ORDER BY sentAt DESC, rowid DESC LIMIT 20`,
        { now: store.now() },
      ),
      invitations: store.all(
        'SELECT id FROM registrationCodes WHERE usedAt IS NULL AND usedByID IS NULL ORDER BY id LIMIT 3',
      ),
      people: store.all(
        `SELECT a.id, coalesce(u.username, a.email, a.phoneNumber) AS name, a.groups
         FROM accounts a JOIN users u ON u.id = a.id WHERE a.confirmed ORDER BY name`,
      ),
      notifications: store.all(
        `SELECT n.id, n.topic, u.username AS receiver FROM notifications n JOIN users u ON u.id = n.toID
         JOIN accounts a ON a.id = u.id ORDER BY n.createdAt DESC LIMIT 30`,
      ),
      flags: flags(),
      switches,
    })),

    /** A browser has no address book of its own. */
    'GET /inbox/contacts': guarded(() => addressBook),

    /** Omitting the value restores the app's default. */
    'POST /inbox/flags': guarded(async ({ request }) => {
      const { name, value } = await readJson(request);
      const changed = flags();
      if (value === undefined || value === null) delete changed[stringOf(name)];
      else changed[stringOf(name)] = value;
      saveFlags(changed);
    }),

    /** Dated the next full minute: users acknowledge announcements by the minute, and one may just have done so. */
    'POST /inbox/announcement': guarded(() => {
      const date = new Date((Math.floor(store.now() / 60_000) + 1) * 60_000).toISOString();
      const announcement = {
        id: date,
        date,
        title: 'News from Plenoro',
        content: 'This announcement was sent from the dev inbox.',
      };
      const current = flags();
      saveFlags({
        ...current,
        announcementModalList: withAnnouncement(current.announcementModalList, announcement),
      });
    }),

    /** The groups appear in the user's next token. */
    'POST /inbox/groups': guarded(async ({ request }) => {
      const { id, groups } = await readJson(request);
      const names = stringOf(groups)
        .split(/[\s,]+/)
        .filter(Boolean);
      store.update('accounts', stringOf(id), { groups: names });
      onRightsLost();
    }),

    /** Switches that the request does not name keep their value. */
    'POST /inbox/switches': guarded(async ({ request }) => {
      const changes = await readJson(request);
      for (const name of Object.keys(switches) as (keyof Switches)[]) {
        if (name in changes) switches[name] = changes[name] === true;
      }
    }),

    'POST /inbox/new-order': guarded(() => ranking.refresh()),

    /** Bumps a space to the top of the feeds, preferring a creator whom a signed-in user follows. */
    'POST /inbox/newer-space': guarded(() => {
      const space = store.get<{ id: string; name: string }>(
        `SELECT s.id, s.name FROM spaces s WHERE ${IS_PUBLIC} ORDER BY
          (SELECT max(startedAt) FROM subscriptions f JOIN sessions ON accountID = f.creatorID
            WHERE f.objectID = s.creatorID) DESC NULLS LAST, s.updatedAt LIMIT 1`,
      );
      if (!space) throw invalid('There is no public space yet.');
      store.update('spaces', space.id, { updatedAt: store.time() });
      return space;
    }),

    'POST /inbox/push': guarded(async ({ request }) => {
      const { title, body, notificationID } = await readJson(request);
      const id = stringOf(notificationID);
      // encodeURIComponent throws on a lone surrogate.
      if (/\p{Surrogate}/u.test(id)) throw invalid('"notificationID" is not valid Unicode.');
      const deeplink = `notifications/open?notificationID=${encodeURIComponent(id)}`;
      return { heard: pushEvents.send({ title, body, data: { 'pinpoint.deeplink': deeplink } }) };
    }),
  };
}
