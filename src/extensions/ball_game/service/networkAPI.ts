import { settings } from '#/core/config/settings';
import { isRecord } from '#/core/isRecord';
import { keepLoading } from '#/loading/keepLoading';
import { store } from '#/platform/store';
import { withTimeout } from '#/platform/withTimeout';
import { gameLog } from '../gameLog';
import { defaultConfig, type GameConfig, readConfig } from './gameConfig';
import { defaultInventory, type Inventory, mergeProgress, readPlayerInventory } from './inventory';
import { jsonToCamelObjectKeysOnly, objectToSnakeJSONKeysOnly } from './keyCase';
import { getAppUserID, getChannelID, getUserID } from './pageIDs';

const BRISKO_SERVICE_URL = settings.gameUrl;
const TIMEOUT_MS = 10_000;

interface LateInventory {
  onRead(inventory: Inventory): void;
  /** Ends the attempts. */
  signal: AbortSignal;
}

/** Ends the attempts to store the last update. */
let cancelUpdate = () => {};

/**
 * The game service's client. Without ids in the page's URL it sends nothing, uses the default configuration, and keeps
 * the player's progress on the device.
 */
export const networkAPI = {
  /** Resolves to undefined if the response holds no configuration. */
  async getConfig(userCanEdit: boolean): Promise<GameConfig | undefined> {
    const channel = getChannelID();
    const response = channel ? await get(`${BRISKO_SERVICE_URL}customization?channel_id=${channel}`) : null;
    if (!response) return defaultConfig;
    const data = parse(response.body)?.data;
    if (!isRecord(data)) return undefined;
    const config = readConfig(data);
    if (!userCanEdit) config.debug = { showColliders: false, startLevelAt: 1 };
    return config;
  },

  /**
   * Resolves to undefined if the response is not JSON, or reports success without an inventory. If the service fails,
   * resolves to the defaults, and passes the stored progress to `late` once it can be read.
   */
  async getInventory(late?: LateInventory): Promise<Inventory | undefined> {
    try {
      return await readInventory();
    } catch {
      if (late && !late.signal.aborted) {
        const cancel = keepLoading(readInventory, { onLoaded: (stored) => stored && late.onRead(stored) });
        late.signal.addEventListener('abort', cancel);
      }
      return defaultInventory;
    }
  },

  /** Asks the service to share the player's progress. Does not wait for the response. */
  async sendInventory(): Promise<void> {
    post('send-inventory').catch((error) => gameLog.warn('The progress was not shared', error));
  },

  /**
   * Stores the player's progress, which may be further on another device. Resolves after the first attempt. Others
   * follow until one succeeds or there is an update.
   */
  async updateInventory({ playerInventory }: Inventory): Promise<void> {
    cancelUpdate();
    const update = async () => {
      const stored = await readInventory();
      if (!stored) return;
      const body = objectToSnakeJSONKeysOnly({
        playerInventory: mergeProgress(stored.playerInventory, playerInventory),
      });
      if (!playerUrl('update-inventory')) return store.set(deviceKey(), body);
      const headers = { Accept: 'application/json', 'Content-Type': 'application/json' };
      await post('update-inventory', { headers, body });
    };
    await new Promise<void>((resolve) => {
      cancelUpdate = keepLoading(update, {
        onLoaded: resolve,
        onFailed(error) {
          gameLog.warn('The progress was not stored', error);
          resolve();
        },
      });
    });
  },
};

/** Resolves to undefined if the response cannot be read. Rejects if the service fails. */
async function readInventory(): Promise<Inventory | undefined> {
  const url = playerUrl('inventory');
  if (!url) return inventoryOf(parse((await store.get(deviceKey())) ?? '{}')) ?? defaultInventory;
  const response = await get(url);
  if (!response || response.status >= 500) throw new Error('The game service is unavailable.');
  const body = parse(response.body);
  if (!body) return undefined;
  return body.status === 'success' ? inventoryOf(body.data) : defaultInventory;
}

function inventoryOf(data: unknown): Inventory | undefined {
  const inventory = isRecord(data) ? data.playerInventory : undefined;
  return isRecord(inventory) ? { playerInventory: readPlayerInventory(inventory) } : undefined;
}

/** The store's key for the progress of this user of the device. */
const deviceKey = () => `BALL_GAME_${getAppUserID()}`;

function playerUrl(route: string): string | null {
  const channel = getChannelID();
  const user = getUserID();
  return channel && user ? `${BRISKO_SERVICE_URL}${route}?channel_id=${channel}&user_id=${user}` : null;
}

/** Resolves to null if no response arrives in time. */
async function get(url: string): Promise<{ status: number; body: string } | null> {
  const controller = new AbortController();
  const timer = setTimeout(() => controller.abort(), TIMEOUT_MS);
  try {
    const response = await fetch(url, { signal: controller.signal });
    return { status: response.status, body: await response.text() };
  } catch (error) {
    console.error(error);
    return null;
  } finally {
    clearTimeout(timer);
  }
}

async function post(route: string, request?: RequestInit): Promise<void> {
  const url = playerUrl(route);
  if (!url) return;
  const { ok, status } = await withTimeout(fetch(url, { method: 'POST', ...request }), TIMEOUT_MS);
  if (!ok) throw Object.assign(new Error(`${route} failed with status ${status}`), { status });
}

function parse(json: string): Record<string, unknown> | undefined {
  try {
    const body = jsonToCamelObjectKeysOnly(json);
    return isRecord(body) ? body : {};
  } catch (error) {
    gameLog.error('The response of the game service is not JSON', error);
    return undefined;
  }
}
