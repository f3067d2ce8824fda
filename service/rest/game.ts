import config from '../../src/extensions/ball_game/service/defaultConfig.json';
import type { AllowedHosts } from '../http/AllowedHosts';
import { isRecord, readJson } from '../http/body';
import { HttpError } from '../http/HttpError';
import { json } from '../http/HttpResponse';
import type { RouteContext, Routes } from '../http/Router';
import type { Store } from '../store/Store';

/** Anybody may save progress without signing in, so all of it together stays under 10 MB. A usual record has 100 bytes. */
const MAX_RECORD_BYTES = 1000;
const MAX_PLAYERS = 10_000;
const NEW_PLAYER = { max_level: 0, score: 0, collected: [0, 0, 0, 0, 0] };

/** The ball game's backend: its configuration and each player's progress. */
export function gameRoutes(store: Store, hosts: AllowedHosts): Routes {
  const playerOf = ({ url }: RouteContext) => {
    const [channelID = '', userID = ''] = ['channel_id', 'user_id'].map(
      (name) => url.searchParams.get(name) ?? '',
    );
    if (!channelID || !userID) throw new HttpError(400, '"channel_id" and "user_id" are required.');
    return { channelID, userID };
  };

  function requireRoom(player: Record<'channelID' | 'userID', string>): void {
    const isKnown = store.get(
      'SELECT 1 FROM inventories WHERE channelID = :channelID AND userID = :userID',
      player,
    );
    const { count = 0 } = store.get<{ count: number }>('SELECT count(*) AS count FROM inventories') ?? {};
    if (!isKnown && count >= MAX_PLAYERS) throw new HttpError(507, 'There is no room for another player.');
  }

  return {
    'GET /game/customization': () => json({ status: 'success', data: config }),

    'GET /game/inventory'(context) {
      const stored = store.get<{ inventory: string }>(
        'SELECT inventory FROM inventories WHERE channelID = :channelID AND userID = :userID',
        playerOf(context),
      );
      return json({
        status: 'success',
        data: { player_inventory: stored ? JSON.parse(stored.inventory) : NEW_PLAYER },
      });
    },

    async 'POST /game/update-inventory'(context) {
      if (!hosts.allowsOrigin(context.request))
        throw new HttpError(403, 'Other web pages may not save progress.');
      const player = playerOf(context);
      const { player_inventory: value } = await readJson(context.request);
      if (!isRecord(value)) throw new HttpError(400, 'There is no "player_inventory".');
      const record = { ...player, inventory: JSON.stringify(value) };
      if (Buffer.byteLength(Object.values(record).join('')) > MAX_RECORD_BYTES)
        throw new HttpError(413, 'This inventory is too large.');
      requireRoom(player);
      store.run('INSERT OR REPLACE INTO inventories VALUES (:channelID, :userID, :inventory)', record);
      return json({ status: 'success' });
    },

    /** Would post the player's progress to their channel. The local service has none, so it is a no-op. */
    'POST /game/send-inventory'(context) {
      playerOf(context);
      return json({ status: 'success' });
    },
  };
}
