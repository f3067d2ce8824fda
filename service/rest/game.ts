import { isRecord, readJson } from '../http/body';
import { HttpFailure } from '../http/HttpFailure';
import { json } from '../http/Reply';
import type { Call, Routes } from '../http/Router';
import type { Store } from '../store/Store';
import config from './gameConfig.json';

const NEW_PLAYER = { max_level: 0, score: 0, collected: [0, 0, 0, 0, 0] };

/** The ball game's own service: how the game is set up, and how far each player has come. */
export function gameRoutes(store: Store): Routes {
  const playerOf = ({ url }: Call) => {
    const [channelID = '', userID = ''] = ['channel_id', 'user_id'].map(
      (name) => url.searchParams.get(name) ?? '',
    );
    if (!channelID || !userID) throw new HttpFailure(400, 'A player has a channel and a user id.');
    return { channelID, userID };
  };

  return {
    'GET /game/customization': () => json({ status: 'success', data: config }),

    'GET /game/inventory'(call) {
      const kept = store.get<{ inventory: string }>(
        'SELECT inventory FROM inventories WHERE channelID = :channelID AND userID = :userID',
        playerOf(call),
      );
      return json({
        status: 'success',
        data: { player_inventory: kept ? JSON.parse(kept.inventory) : NEW_PLAYER },
      });
    },

    async 'POST /game/update-inventory'(call) {
      const player = playerOf(call);
      const { player_inventory: inventory } = await readJson(call.request);
      if (!isRecord(inventory)) throw new HttpFailure(400, 'There is no "player_inventory".');
      store.run('INSERT OR REPLACE INTO inventories VALUES (:channelID, :userID, :inventory)', {
        ...player,
        inventory: JSON.stringify(inventory),
      });
      return json({ status: 'success' });
    },

    /** Shares the player's progress in their channel. There is no channel on this machine. */
    'POST /game/send-inventory'(call) {
      playerOf(call);
      return json({ status: 'success' });
    },
  };
}
