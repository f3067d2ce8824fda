import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { USER_AGENT_UNIQUE_STRING } from '#/app/webview/userAgent';
import { page } from '#/platform/page';
import { replace } from '#/platform/testing/replace';
import { webPage } from '#/platform/webPage';
import { PlayGameState } from '../play/PlayGameState';
import { defaultConfig } from './gameConfig';
import { defaultInventory, type Inventory } from './inventory';
import { networkAPI } from './networkAPI';

vi.mock('#/platform/page', () => ({ page: { search: '?channel_id=a%20b&userID=&user_id=7' } }));
afterEach(() => vi.unstubAllGlobals());

function respond(status: number, body: unknown) {
  const fetch = vi.fn(async (_url: string, _request?: RequestInit) => Response.json(body, { status }));
  vi.stubGlobal('fetch', fetch);
  return fetch;
}

const stored = { max_level: 3, score: 'x', collected: [0, 5] };

test.each([
  [
    200,
    { status: 'success', data: { player_inventory: stored } },
    { playerInventory: { maxLevel: 3, score: 0, collected: [0, 5] } },
    '{"player_inventory":{"max_level":3,"score":20,"collected":[1,5]}}',
  ],
  [
    404,
    { status: 'error' },
    defaultInventory,
    '{"player_inventory":{"max_level":1,"score":20,"collected":[1,0,0,0,0]}}',
  ],
  [503, { status: 'error' }, defaultInventory, undefined],
  [200, { status: 'success', data: {} }, undefined, undefined],
])('inventory response %i %j, and the update after it', async (status, body, inventory, update) => {
  const fetch = respond(status, body);
  expect(await networkAPI.getInventory()).toEqual(inventory);
  expect(fetch.mock.calls[0]?.[0]).toMatch(/inventory\?channel_id=a%20b&user_id=7$/);
  await networkAPI.updateInventory({ playerInventory: { maxLevel: 1, score: 20, collected: [1] } });
  expect(fetch.mock.calls[2]?.[1]?.body).toBe(update);
});

test('progress that could not be read is added to the running game once it can', async () => {
  const fetch = respond(200, { status: 'success', data: { player_inventory: stored } });
  fetch.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  const inventory = await networkAPI.getInventory({
    signal: new AbortController().signal,
    onRead: (read) => game.addProgress(read),
  });
  const game = new PlayGameState(inventory as Inventory);
  game.collectCoin(0);
  game.levelWon();
  expect(game.state().totalInventory).toMatchObject({ maxLevel: 1, collected: [1, 0, 0, 0, 0] });
  await vi.waitFor(() =>
    expect(game.state().totalInventory).toMatchObject({ maxLevel: 3, collected: [1, 5, 0, 0, 0] }),
  );
});

test('progress that could not be stored is sent again', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const fetch = respond(503, {});
  await networkAPI.updateInventory({ playerInventory: { maxLevel: 4, score: 20, collected: [1] } });
  fetch.mockImplementation(async () =>
    Response.json({ status: 'success', data: { player_inventory: stored } }),
  );
  await vi.advanceTimersByTimeAsync(60_000);
  expect(fetch.mock.calls.flatMap(([, request]) => request?.body ?? [])).toEqual([
    '{"player_inventory":{"max_level":4,"score":20,"collected":[1,5]}}',
  ]);
});

test("without an account of the game service, each user's progress stays on the device", async () => {
  const signIn = (sub: string) =>
    replace(webPage, {
      userAgent: () => USER_AGENT_UNIQUE_STRING,
      injected: () => ({ Authorization: `.${btoa(JSON.stringify({ sub }))}.` }),
    });
  const fetch = respond(503, {});
  replace(page, { search: '' });
  signIn('a');
  const playerInventory = { maxLevel: 1, score: 120, collected: [0, 2, 0, 0, 0] };
  await networkAPI.updateInventory({ playerInventory });
  expect(await networkAPI.getInventory()).toEqual({ playerInventory });
  signIn('b');
  expect(await networkAPI.getInventory()).toEqual(defaultInventory);
  expect(fetch).not.toHaveBeenCalled();
});

test('a configuration is completed from the defaults, and only editors get its debug settings', async () => {
  respond(200, { data: { debug: { start_level_at: 5 } } });
  expect((await networkAPI.getConfig(true))?.debug).toEqual({ showColliders: false, startLevelAt: 5 });
  expect(defaultConfig).toMatchObject((await networkAPI.getConfig(false)) ?? { missing: true });
  respond(200, {});
  expect(await networkAPI.getConfig(true)).toBeUndefined();
});
