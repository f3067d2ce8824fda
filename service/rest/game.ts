import config from '../../src/extensions/ball_game/service/defaultConfig.json';
import { isRecord, readJson } from '../http/body';
import { HttpError } from '../http/HttpError';
import { json } from '../http/HttpResponse';
import type { RouteContext, Routes } from '../http/Router';
import type { Store } from '../store/Store';

const NEW_PLAYER = { max_level: 0, score: 0, collected: [0, 0, 0, 0, 0] };

/** The ball game's backend: its configuration and each player's progress. */
export function gameRoutes(store: Store): Routes {
  const playerOf = ({ url }: RouteContext) => {
    const [channelID = '', userID = ''] = ['channel_id', 'user_id'].map(
      (name) => url.searchParams.get(name) ?? '',
    );
    if (!channelID || !userID) throw new HttpError(400, '"channel_id" and "user_id" are required.');
    return { channelID, userID };
  };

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
      const player = playerOf(context);
      const { player_inventory: inventory } = await readJson(context.request);
      if (!isRecord(inventory)) throw new HttpError(400, 'There is no "player_inventory".');
      store.run('INSERT OR REPLACE INTO inventories VALUES (:channelID, :userID, :inventory)', {
        ...player,
        inventory: JSON.stringify(inventory),
      });
      return json({ status: 'success' });
    },

    /** Would post the player's progress to their channel. The local service has none, so it is a no-op. */
    'POST /game/send-inventory'(context) {
      playerOf(context);
      return json({ status: 'success' });
    },
  };
}
