import { screen, waitFor } from '@testing-library/react';
import { Profiler } from 'react';
import { expect, test, vi } from 'vitest';
import { withNavigationActions } from '#/app/actions/withNavigationActions';
import { createDummySpaceMin, createDummyUserFragment } from '#/data/dummyCreators';
import type { SpaceMin } from '#/data/types';
import { alerts } from '#/platform/alerts';
import type { AlertButton } from '#/platform/alerts/types';
import { replace } from '#/platform/testing/replace';
import { press, renderScreens, USER } from '../testing/renderScreens';
import { SpaceItemPresentational } from './SpaceItemPresentational';

function renderTile(fields: Partial<SpaceMin>) {
  const space = { ...createDummySpaceMin('s', undefined, USER.id), ...fields };
  const shown: Array<{ title: string; buttons: AlertButton[] }> = [];
  replace(alerts, { show: (title, _, buttons = []) => void shown.push({ title, buttons }) });
  const onRender = vi.fn();
  const PROFILE = withNavigationActions(() => (
    <Profiler id="tile" onRender={onRender}>
      <SpaceItemPresentational width={100} space={space} privacyBadge />
    </Profiler>
  ));
  const app = renderScreens(
    { PROFILE },
    { stack: [{ name: 'PROFILE', userID: USER.id }], mutate: () => new Error('refused') },
  );
  return { ...app, shown, onRender };
}

const PENDING = { trailerAssetID: 'a', trailerPlaybackID: 'p', trailerReady: false };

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
  if (screen.queryByText('OPTIONS')) press('OPTIONS');
  expect(shown.flatMap(({ buttons }) => buttons.map(({ text }) => text))).toEqual(options);
});

test('deleting asks first, deletes the local capture too, and reports a failure', async () => {
  const { shown, uploads } = renderTile({ sessionID: 'local' });
  press('OPTIONS');
  shown[0]?.buttons[1]?.onPress?.();
  expect(uploads.deleteSession).not.toHaveBeenCalled();
  shown[1]?.buttons[1]?.onPress?.();
  expect(uploads.deleteSession).toHaveBeenCalledWith('capture');
  await waitFor(() => expect(shown.at(-1)?.title).toBe('The space was not deleted'));
});

test('upload progress does not re-render a tile', () => {
  const { setSession, onRender } = renderTile({});
  onRender.mockClear();
  setSession({ state: 'UPLOADING', progress: 0.5 });
  expect(onRender).not.toHaveBeenCalled();
});
