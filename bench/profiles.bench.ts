import type { Page } from 'playwright-core';
import { User } from '../e2e/User';
import { idOf } from '../service/seed/ids';
import type { Store } from '../service/store/Store';
import { type Benchmark, type Measurement, median } from './Benchmark';
import { withApp } from './withApp';

const ROUNDS = 7;

/** Resolves to the time from a press until the frame after an element has appeared. */
const timePress = (page: Page, button: string, result: string) =>
  page.evaluate(
    async ([buttonID, resultID]) => {
      const start = performance.now();
      document.querySelector<HTMLElement>(`[data-testid="${buttonID}"]`)?.click();
      do {
        if (performance.now() - start > 20_000) throw new Error(`${resultID} did not appear`);
        await new Promise(requestAnimationFrame);
      } while (!document.querySelector(`[data-testid="${resultID}"]`));
      return performance.now() - start;
    },
    [button, result],
  );

interface Scenario {
  /** The usernames for the large and the small case. */
  users: [string, string];
  fill?(store: Store): void;
  prepare?(user: User, isLarge: boolean): Promise<void>;
  measure(user: User): Promise<number>;
}

/** Measures the large and the small case in turn, each after a fresh start of the app. */
const compare = ({ users, fill, prepare, measure }: Scenario): Promise<Measurement> =>
  withApp(async ({ url, browser }) => {
    const cases: { user: User; times: number[] }[] = [];
    for (const username of users) {
      const context = await browser.newContext({ viewport: { width: 390, height: 844 }, baseURL: url });
      // The feed's videos would compete for the CPU.
      await context.route('**/stream/**', (route) => route.abort());
      const user = new User(await context.newPage());
      await prepare?.(user, cases.length === 0);
      await user.logIn(username);
      cases.push({ user, times: [] });
    }
    for (let round = 0; round < ROUNDS; round++) {
      for (const { user, times } of cases) {
        await user.page.reload();
        await user.waitFor('my_user_button');
        times.push(await measure(user));
      }
    }
    const [ms = 0, baselineMs] = cases.map(({ times }) => median(times));
    return { ms, baselineMs, note: 'baseline: the same with 10 (goal: ratio 2)' };
  }, fill);

const OWNERS = { bamboo_fence: 500, rope_and_knot: 10 };

const openProfile = (privacy: 'PUBLIC' | 'PRIVATE') => () =>
  compare({
    users: ['bamboo_fence', 'rope_and_knot'],
    fill(store) {
      for (const [username, count] of Object.entries(OWNERS)) {
        const creatorID = idOf('user', username);
        store.run('UPDATE spaces SET deletedAt = createdAt WHERE creatorID = :creatorID', { creatorID });
        for (let index = 0; index < count; index++) {
          const createdAt = new Date(index * 1000).toISOString();
          store.insert('spaces', {
            id: idOf('space', username, index),
            name: `Space ${index}`,
            creatorID,
            privacy,
            state: 'SPACE_COMPLETE',
            trailerPlaybackID: 'garden-path',
            createdAt,
            updatedAt: createdAt,
          });
        }
      }
    },
    measure: ({ page }) => timePress(page, 'my_user_button', 'completed_space_1'),
  });

const openContacts = () =>
  compare({
    users: ['bamboo_fence', 'rope_and_knot'],
    async prepare(user, isLarge) {
      const json = Array.from({ length: isLarge ? 5000 : 10 }, (_, index) => ({
        givenName: idOf('contact', index).slice(0, 12),
        phoneNumbers: [{ number: '+12025550100' }],
      }));
      await user.page.route('**/inbox/contacts', (route) => route.fulfill({ json }));
      // The service's flags can arrive after the first press.
      await user.page.addInitScript(() => {
        localStorage.setItem('plenoro/flags-enableReferralInvitations', 'true');
        localStorage.setItem('plenoro/flags-enableInviteFriendsV2', 'true');
      });
    },
    async measure(user) {
      const opening = await timePress(user.page, 'invite_friends_button', 'find_contacts_button');
      await user.waitForScreen('REFERRAL_INVITATIONS');
      return opening + (await timePress(user.page, 'find_contacts_button', 'invite_button_0'));
    },
  });

export const benchmarks: Benchmark[] = [
  { name: 'profiles: opening a profile with 500 published spaces', run: openProfile('PUBLIC') },
  { name: 'profiles: opening a profile with 500 drafts', run: openProfile('PRIVATE') },
  { name: 'profiles: opening the invitations and 5,000 contacts', run: openContacts },
];
