/*
 * Checks the space tile on a navigator with a fake service: which labels and menu options a space
 * gets, how deletion proceeds, and that upload progress leaves the tile alone. `renderTile`
 * replaces the platform alerts with a recorder, so tests read the buttons and call their handlers
 * directly. The `shown` array is shared by the recorder and the tests, and the deletion test
 * empties it as it goes.
 */
import { screen, waitFor } from '@testing-library/react';
import { Profiler } from 'react';
import { expect, test, vi } from 'vitest';
import { withNavigationActions } from '#/app/actions/withNavigationActions';
import { createDummySpace, createDummySpaceMin, createDummyUserFragment } from '#/data/dummyCreators';
import type { SpaceMin } from '#/data/types';
import { alerts } from '#/platform/alerts';
import type { AlertButton } from '#/platform/alerts/types';
import { replace } from '#/platform/testing/replace';
import { press, renderScreens, USER } from '../testing/renderScreens';
import { SpaceItemPresentational } from './SpaceItemPresentational';

function renderTile(fields: Partial<SpaceMin>, mutate?: () => unknown) {
  // `fields` is spread last, so a case can replace the creator, who is otherwise the logged-in
  // user.
  const space = { ...createDummySpaceMin('s', undefined, USER.id), ...fields };
  const shown: Array<{ title: string; buttons: AlertButton[] }> = [];
  replace(alerts, { show: (title, _, buttons = []) => void shown.push({ title, buttons }) });
  const onRender = vi.fn();
  const PROFILE = withNavigationActions(() => (
    <Profiler id="tile" onRender={onRender}>
      <SpaceItemPresentational width={100} space={space} privacyBadge />
    </Profiler>
  ));
  const app = renderScreens({ PROFILE }, { stack: [{ name: 'PROFILE', userID: USER.id }], mutate });
  return { ...app, shown, onRender };
}

const PENDING = { trailerAssetID: 'a', trailerPlaybackID: 'p', trailerReady: false };

// A row holds the space's fields, the labels expected on the tile and the menu options in order.
// Of the user's own spaces, just the draft that can be published lacks Edit Info.
test.each<[string, Partial<SpaceMin>, string[], string[]]>([
  ['a finished draft', { privacy: 'PRIVATE' }, ['PUBLISH'], ['Cancel', 'Delete']],
  [
    'a draft without its trailer',
    { privacy: 'PRIVATE', ...PENDING },
    ['PROCESSING'],
    ['Cancel', 'Delete', 'Edit Info'],
  ],
  ['a personal space', { privacy: 'PERSONAL' }, ['PERSONAL'], ['Cancel', 'Delete', 'Edit Info']],
  ["another user's space", { creator: createDummyUserFragment('other') }, [], []],
])('the labels and options of %s', (_, fields, labels, options) => {
  const { shown } = renderTile(fields);
  expect(['PUBLISH', 'PROCESSING', 'PERSONAL'].filter((text) => screen.queryByText(text))).toEqual(labels);
  // Another user's tile has no trigger, so no alert is recorded and the options stay empty.
  if (screen.queryByText('OPTIONS')) press('OPTIONS');
  expect(shown.flatMap(({ buttons }) => buttons.map(({ text }) => text))).toEqual(options);
});

test('deleting asks first, and deletes the local capture once the service has deleted the space', async () => {
  const payload = (node: unknown) => ({ spaceDelete: { __typename: 'SpacePayload', node, userErrors: [] } });
  // Three answers in order: a failed request, a payload with a null node, which counts as a
  // refusal, and a space marked as deleted. Just the third lets the local capture go.
  const respond = vi
    .fn()
    .mockReturnValueOnce(new Error('offline'))
    .mockReturnValueOnce(payload(null))
    .mockReturnValueOnce(payload({ ...createDummySpace('s'), deletedAt: 'now' }));
  const { shown, uploads } = renderTile({ sessionID: 'local' }, respond);
  // `splice(0)` empties the recorder while reading it, so a step sees just the alerts raised since
  // the last read.
  const titles = () => shown.splice(0).map(({ title }) => title);
  const confirm = () => {
    press('OPTIONS');
    // Index 1 is Delete in both alerts. The menu's handler shows the confirmation synchronously,
    // so `shown[1]` exists on the next line.
    shown[0]?.buttons[1]?.onPress?.();
    shown[1]?.buttons[1]?.onPress?.();
    expect(titles()).toEqual(['Options', 'Delete Confirmation']);
  };
  for (const _ of ['no connection', 'refused']) {
    confirm();
    // The alert appears after the deletion's promise has settled, hence the wait before checking
    // that the session is untouched.
    await waitFor(() => expect(titles()).toEqual(['The space was not deleted']));
    expect(uploads.deleteSession).not.toHaveBeenCalled();
  }
  confirm();
  await waitFor(() => expect(uploads.deleteSession).toHaveBeenCalledWith('capture'));
  expect(titles()).toEqual([]);
});

test('upload progress does not re-render a tile', () => {
  const { setSession, onRender } = renderTile({});
  // Discards the renders from mounting, so just those caused by the session change count.
  onRender.mockClear();
  setSession({ state: 'UPLOADING', progress: 0.5 });
  expect(onRender).not.toHaveBeenCalled();
});
