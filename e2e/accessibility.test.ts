import axe from 'axe-core';
import { print } from 'graphql';
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import type { Navigator } from '#/core/types/Navigator';
import type { ScreenDescriptor, ScreenName } from '#/core/types/ScreenDescriptor';
import { Spaces } from '#/data/documents/spaces';
import type { SpaceMin } from '#/data/types';
import { idOf } from '../service/seed/ids';
import type { RunningService } from '../service/startService';
import { test } from './app';
import { sampleProps } from './sampleProps';
import { BIRTHDAY, User } from './User';
import { COURTYARD, Viewer } from './Viewer';

const PATIENCE = 60_000;

const RULES: axe.RuleObject = {
  // The brand palette is fixed, and much of the text lies over video or 3D.
  'color-contrast': { enabled: false },
  // A pinch zooms the space, not the page.
  'meta-viewport': { enabled: false },
  // The feeds, the camera and the viewer have no title.
  'page-has-heading-one': { enabled: false },
  // Some names leave out a button's badge, or word its count differently.
  'label-content-name-mismatch': { enabled: false },
  // Off by default. Finds views that take the focus but have no role.
  'focus-order-semantics': { enabled: true },
};

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
/** A test id may be on a button's text, and `:focus-within` misses a focused iframe. */
const hasFocus = (view: Locator) =>
  view.evaluate((element) => (element.closest('button') ?? element).contains(document.activeElement));

/** Runs axe over the page as it is. A violation fails the test without ending it. */
async function audit(page: Page, state: string, rules = RULES): Promise<void> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source);
  const violations = await page.evaluate(
    async (options) => {
      const results = await (window as unknown as { axe: typeof axe }).axe.run(options);
      return results.violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
    },
    { rules, iframes: false, preload: false, resultTypes: ['violations'] } satisfies axe.RunOptions,
  );
  expect.soft(violations, state).toEqual([]);
}

const pendingRequests = new WeakMap<Page, Set<unknown>>();

function trackRequests(page: Page): void {
  const pending = new Set<unknown>();
  pendingRequests.set(page, pending);
  page.on('request', (request) => /\/graphql$|\.js$/.test(request.url()) && pending.add(request));
  page.on('requestfinished', (request) => pending.delete(request));
  page.on('requestfailed', (request) => pending.delete(request));
  page.on('domcontentloaded', () => pending.clear());
}

/** Waits until the screen has its data. */
async function settle(page: Page): Promise<void> {
  await expect.poll(() => pendingRequests.get(page)?.size ?? 0, { timeout: PATIENCE }).toBe(0);
  await new Viewer(page).waitFrames();
}

/** Replaces the screen through its navigator, since most screens have no URL, and audits it. */
async function visit(user: User, screen: ScreenDescriptor): Promise<void> {
  await user.page.waitForFunction((descriptor) => {
    type Fiber = { return: Fiber; memoizedProps: { entry?: { navigator: Navigator } } };
    const view = document.querySelector('[data-testid^="screen_"]') ?? {};
    let fiber = Object.entries(view).find(([key]) => key.startsWith('__reactFiber'))?.[1] as Fiber;
    while (!fiber.memoizedProps.entry) fiber = fiber.return;
    return fiber.memoizedProps.entry.navigator.replaceScreen(descriptor);
  }, screen);
  await auditScreen(user, screen.name);
}

async function auditScreen(user: User, name: string): Promise<void> {
  await user.waitForScreen(name);
  await settle(user.page);
  await audit(user.page, name);
}

/** Opens a dialog by keyboard, audits it, tabs around it, and closes it with Escape. */
async function checkDialog(opener: Locator, name: string, content?: Locator): Promise<void> {
  const page = opener.page();
  const dialog = page.getByRole('dialog', { name });
  await opener.press('Enter');
  await (content ?? dialog).first().waitFor();
  await settle(page);
  await audit(page, name);
  for (const key of ['Shift+Tab', 'Tab', 'Shift+Tab']) {
    await page.keyboard.press(key);
    expect.soft(await hasFocus(dialog), `${key} in ${name}`).toBe(true);
  }
  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'detached' });
}

async function tabTo(control: Locator): Promise<void> {
  await control.waitFor();
  for (let presses = 0; presses < 60 && !(await hasFocus(control)); presses++) {
    await control.page().keyboard.press('Tab');
  }
  expect(await hasFocus(control), `Tab reaches ${control}`).toBe(true);
}

async function signedOutScreens(user: User): Promise<void> {
  const { page } = user;
  await page.goto('/');
  await auditScreen(user, 'ONBOARDING');
  await user.press('get_started_button');
  await auditScreen(user, 'LANDING');
  await visit(user, { name: 'DELETED' });
  await visit(user, { name: 'LANDING' });

  await user.press('signup_button');
  await auditScreen(user, 'BIRTHDAY');
  for (const name of ['WHITELIST', 'FIRST_NAME', 'LAST_NAME', 'NICKNAME', 'USER_INFO', 'BIRTHDAY'] as const) {
    await visit(user, { name });
  }
  await user.submitField('birthday_input', BIRTHDAY);
  await auditScreen(user, 'PHONE_EMAIL');
  await page.getByRole('checkbox', { checked: false }).press('Space');
  await page.getByRole('checkbox', { checked: true }).waitFor();
  await user.submitEmail();
  await auditScreen(user, 'CODE');
}

/** Logs in, pages the feed and uses its sheets, without a pointer. */
async function keyboardWalk(user: User): Promise<void> {
  const { page } = user;
  const activate = async (control: Locator) => {
    await tabTo(control);
    await page.keyboard.press('Enter');
  };
  user.email = 'courtyard_notes@plenoro.example';
  await page.goto('/');
  await activate(page.getByTestId('get_started_button'));
  await user.waitForScreen('LANDING');
  await activate(page.getByTestId('login_button'));
  await auditScreen(user, 'LOGIN');
  if (await page.getByTestId('phone_input').isVisible()) await activate(button(page, 'Email'));
  await tabTo(page.getByTestId('email_input'));
  await page.keyboard.type(`${user.email}\n`);
  const code = await user.readCode();
  await audit(page, 'LOGIN code');
  await tabTo(page.getByTestId('code_input'));
  await page.keyboard.type(code);

  const announcement = page.getByTestId('announcement');
  await expect.poll(() => hasFocus(announcement), { timeout: PATIENCE }).toBe(true);
  await audit(page, 'announcement');
  await page.keyboard.press('Escape');
  await announcement.waitFor({ state: 'detached' });

  await tabTo(page.getByTestId('popular_space_feed_comment_button_0'));
  await user.waitFor('popular_space_feed_comment_button_1');
  await page.keyboard.press('ArrowDown');
  await page.locator('[inert] [data-testid="popular_space_feed_comment_button_0"]').waitFor();
  for (const [id, name, content] of [
    ['comment', 'Comments', 'comment_input'],
    ['share', 'Share', 'share_close_button'],
  ] as const) {
    const opener = page.getByTestId(`popular_space_feed_${id}_button_1`);
    await tabTo(opener);
    await checkDialog(opener, name, page.getByTestId(content));
    await expect.poll(() => hasFocus(opener), { timeout: PATIENCE }).toBe(true);
    expect(await opener.evaluate((view) => getComputedStyle(view, '::after').boxShadow)).not.toBe('none');
  }
  await activate(page.getByTestId('newest_feed_button'));
  await page.getByRole('button', { name: 'newest', pressed: true }).waitFor();
  await auditScreen(user, 'SPACE_FEED');
}

async function courtyard(service: RunningService): Promise<SpaceMin> {
  const post = async (path: string, body: object, Authorization = '') => {
    const headers = { 'Content-Type': 'application/json', Authorization };
    return (await fetch(service.url + path, { method: 'POST', headers, body: JSON.stringify(body) })).json();
  };
  const { accessToken } = await post('/identity/google', { email: 'courtyard_notes@plenoro.example' });
  const query = { query: print(Spaces), variables: { filters: { first: 50 } } };
  const edges: Array<{ node: SpaceMin }> = (await post('/graphql', query, accessToken)).data.getSpaces.edges;
  return edges.find(({ node }) => node.id === COURTYARD)?.node as SpaceMin;
}

async function mainScreens(user: User, service: RunningService): Promise<void> {
  const { page } = user;
  const byID = (id: string) => page.getByTestId(id).last();
  const space = await courtyard(service);
  const props = sampleProps(space, service.url);
  const open = (name: ScreenName, overrides = {}) =>
    visit(user, { ...props[name], name, ...overrides } as ScreenDescriptor);

  for (const name of [
    'LANDING',
    'USER_SPACE_FEED',
    'LOCATION_SPACE_FEED',
    'HASHTAG_SPACE_FEED',
    'REMIX_SPACE_FEED',
    'SEARCH',
    'SPACE_PROCESSING',
    'UPDATE_SPACE_NAME',
    'UPDATE_SPACE_POI',
    'SPACE_PUBLISH',
    'REMIX_COLLECTION',
    'TRAILER_PROCESSING',
    'REMIX_TRAILER_PROCESSING',
    'REFERRAL_INVITATIONS',
    'NOTIFICATIONS',
    'SETTINGS',
    'DELETE_ACCOUNT',
    'GENERIC_WEB_VIEW',
    'FLAGS',
    'PROFILE',
  ] as const) {
    await open(name);
  }
  await user.setFlag('useMultiTabProfile', true);
  await page.getByRole('tablist').waitFor();
  await audit(page, 'PROFILE with tabs');
  await user.press('follower_button');
  await auditScreen(user, 'FOLLOWER_SCREEN');
  await page.keyboard.press('Escape');
  await user.waitForScreen('PROFILE');
  await open('SEARCH', { searchType: 'USER' });

  await open('SINGLETON_SPACE_FEED');
  await button(page, 'Download Mesh').click();
  await byID('cancel_share_mesh_button').waitFor();
  await audit(page, 'mesh links');
  await open('SPACE_FEED', { selectedFeed: 'NEWEST', commentsOpen: false, shareOpen: true });
  await button(page, 'Report this capture').click();
  await checkDialog(page.getByRole('link', { name: 'Community Guidelines' }), 'Community Guidelines');
  await audit(page, 'report');

  await open('EDIT_PROFILE');
  await user.press('change_photo_button');
  await audit(page, 'alert');
  const chooser = page.waitForEvent('filechooser');
  await page.getByText('Choose From Library...').click();
  await (await chooser).setFiles('service/places/files/trailers/harbour-boats.jpg');
  await page.getByRole('dialog', { name: 'Move and Scale' }).waitFor();
  await audit(page, 'cropper');
  await user.press('crop_cancel_button');

  await open('SPACE_EDIT');
  await checkDialog(byID('edit_caption'), 'Caption');
  await user.press('visibility_button');
  await audit(page, 'visibility');

  await open('SPACE_LOG');
  await user.waitFor('capture_guidance');
  await user.press('record_button');
  await user.waitFor('stop_button');
  await audit(page, 'recording');
  await user.press('stop_button');
  await auditScreen(user, 'NAME_SPACE');
  await user.fill('space_name_input', 'Back yard');
  await page.keyboard.press('Enter');
  await user.waitForScreen('SELECT_POI');
  await user.fill('place_input', 'Garden gate');
  await user.waitFor('place_result');
  await audit(page, 'SELECT_POI');
  await user.press('place_result');
  await auditScreen(user, 'SPACE_UPLOAD');
  await page.getByRole('tab', { name: 'Extension' }).press('Space');
  await checkDialog(byID('assign_button'), 'Assign');
  await page.getByRole('tab', { name: 'New' }).press('Space');
  // A failed upload stays on its screen.
  await page.request.post('/inbox/switches', { data: { failUploads: true } });
  await user.press('upload_now_button');
  await user.waitFor('upload_error');
  await auditScreen(user, 'SPACE_UPLOAD_PROGRESS');

  // Coming from an upload, the profile asks about notifications.
  await open('PROFILE');
  await page.getByRole('dialog', { name: 'Notifications' }).waitFor();
  await audit(page, 'notification prompt');

  await open('AR_PLAY');
  await button(page, 'Edit').click();
  await user.waitFor('picker_paint');
  await audit(page, 'AR editor');

  // The viewer is audited as a page of its own, so its frame need not render here.
  await page.route('**/space/**', (route) => route.fulfill({ contentType: 'text/html' }));
  await open('REMOTE_PLAY');
  if (!(await byID('survey_button').isVisible())) await user.press('info_button');
  await checkDialog(byID('survey_button'), 'Survey');
  await open('REMOTE_PLAY', { externalUrl: `${service.url}/legal/terms` });
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await page.unrouteAll();
}

async function viewerAndEditor(page: Page, service: RunningService): Promise<void> {
  // Only employees get the ball game's editor.
  await page.request.post('/inbox/groups', {
    data: { id: idOf('user', 'courtyard_notes'), groups: 'Employees' },
  });
  const viewer = await Viewer.openAsOwner(page, service);
  const press = (name: string) => button(page, name).press('Enter');
  await audit(page, 'viewer');
  await checkDialog(button(page, 'Help'), 'Explore');
  await press('Edit');

  const extensions = page.getByTestId(/^picker_/);
  await expect.poll(() => extensions.count(), { timeout: PATIENCE }).toBe(9);
  /** What to open in an extension after its first panel. */
  const panels: Record<string, () => Promise<void>> = {
    'picker_spatial-notes': async () => {
      await button(page, 'Drag to place a note').press('Shift+Enter');
      await page.getByTestId('spatial-notes-editable-title').waitFor();
    },
    'picker_gltf-placer': async () => {
      await press('Game');
      await button(page, 'Coin').press('Shift+Enter');
      await viewer.expectRendered('GLTFPlacer_TagComponent', ['Coin']);
      await press('Game');
      await button(page, 'Coin').waitFor();
    },
    picker_text: () => press('Font'),
    picker_trailers: () => checkDialog(button(page, 'CLEAR'), 'Clear all frames?'),
  };
  for (const entry of await extensions.all()) {
    const id = (await entry.getAttribute('data-testid')) ?? '';
    await entry.press('Enter');
    await entry.and(page.getByRole('button', { pressed: true })).waitFor();
    await audit(page, id);
    if (!panels[id]) continue;
    await panels[id]();
    await audit(page, `${id}, second panel`);
  }
}

async function createUser(page: Page): Promise<User> {
  page.setDefaultTimeout(PATIENCE);
  trackRequests(page);
  await page.addInitScript(() => {
    localStorage.setItem('plenoro/ar.camera', 'off');
    localStorage.setItem('plenoro/flags-captureMinFrames', '6');
  });
  return new User(page);
}

test('every screen passes axe, and the app works by keyboard', { timeout: 600_000 }, async ({
  phone,
  service,
}) => {
  const newcomer = await createUser(phone.page);
  for (const flag of ['enableSpaceExtensions', 'enableMapSurvey']) await newcomer.setFlag(flag, true);
  await signedOutScreens(newcomer);
  await phone.page.goto('/inbox');
  await audit(phone.page, 'inbox', {});

  const member = await createUser((await phone.openAnother()).page);
  await keyboardWalk(member);
  await mainScreens(member, service);
  await member.page.close();

  await viewerAndEditor(phone.page, service);
});
