import { act, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ScreenStack } from '#/app/navigation/ScreenStack';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { createDummySpaceMin } from '#/data/dummyCreators';
import { listOf } from '#/data/testing/mockService';
import type { SpaceMin } from '#/data/types';
import { ME, renderSignedIn } from '#/feeds/testing/renderSignedIn';
import { alerts } from '#/platform/alerts';
import { device } from '#/platform/device';
import { links } from '#/platform/links';
import { replace } from '#/platform/testing/replace';
import type { CheckpointResult } from '#/runtime';
import { editSpace } from '#/upload/edit/spaceEdits';
import { RemotePlayScreenComponent } from './RemotePlayScreenComponent';
import { type RemotePlay, useRemotePlay } from './useRemotePlay';

const SPACE = { id: 's1', state: 'SPACE_COMPLETE', creator: ME } as unknown as SpaceMin;

type Action = (play: RemotePlay, pop: () => boolean) => unknown;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function Probe(props: PropsOfScreen<'REMOTE_PLAY'> & { space: SpaceMin; onRender(play: RemotePlay): void }) {
  props.onRender(useRemotePlay(props, props.space));
  return null;
}

interface Options {
  space?: SpaceMin;
  fromEditScreen?: boolean;
  changedBy?: string;
  respond?: () => unknown;
}

function open({ space = SPACE, fromEditScreen = false, changedBy = '', respond }: Options = {}) {
  const home = { name: 'LANDING' } as const;
  const stack = new ScreenStack({ initialScreen: home, defaultScreen: home, isRegistered: () => true });
  const params = { space, passedInSpace: fromEditScreen ? space : undefined };
  stack.pushScreen({ name: 'REMOTE_PLAY', ...params });
  const { navigator } = stack.getTop();
  const show = vi.fn<typeof alerts.show>();
  replace(alerts, { show });
  let play!: RemotePlay;
  const { requests } = renderSignedIn(
    <Probe
      {...params}
      navigator={navigator}
      onRender={(latest) => {
        play = latest;
      }}
    />,
    { respond },
  );
  if (changedBy) act(() => play.remotePlayProps.makeRepublishableCb(changedBy));
  const sent: string[] = [];
  for (const name of ['APP_EVENT_ENABLE_UI', 'APP_EVENT_SAVE_CHECKPOINT'])
    play.emitter.on(name, () => sent.push(name));
  return {
    sent,
    show,
    countOf: (operation: string) => requests.filter((request) => request.operationName === operation).length,
    run: (action: Action) => act(() => void action(play, navigator.popScreen)),
    respond: (result: CheckpointResult) => act(() => play.checkpointSavedCb(result)),
    top: () => stack.getTop().screen,
    wait: (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms)),
    /** The screens that stay once the running transition has ended. */
    screens: () =>
      stack
        .getEntries()
        .filter((entry) => entry.transitionState !== 'TRANSITION_OUT')
        .map((entry) => entry.screen.name),
  };
}

const OPEN = ['LANDING', 'REMOTE_PLAY'];

test("changes to another user's space are saved before leaving", () => {
  const { run, respond, screens } = open({ changedBy: 'someone else' });
  run((play, pop) => play.screenHandle.handleBackPress(pop));
  expect(screens()).toEqual(OPEN);
  respond('saved');
  expect(screens()).toEqual(['LANDING']);
});

test('without changes, close leaves at once', () => {
  const { run, sent, screens } = open();
  run((play) => play.goBack());
  expect([sent, screens()]).toEqual([['APP_EVENT_ENABLE_UI'], ['LANDING']]);
});

test('a page learns that the information panel was opened while it loaded', () => {
  const { run } = open();
  const listener = vi.fn();
  run((play) => play.remotePlayProps.toggleInfoCb());
  run((play) => play.emitter.on('APP_EVENT_INFO_PANEL', listener));
  run((play) => play.pageLoadedCb());
  expect(listener.mock.calls).toEqual([[true]]);
});

test.each(['ios', 'android'] as const)('on %s, a linked page cannot use the camera without asking', (os) => {
  const url = 'https://other.example/';
  const openLink = vi.fn(async () => {});
  replace(device, { os });
  replace(links, { open: openLink });
  const { run, top } = open();
  run((play) => play.setEmbeddedWebViewUrl(url));
  const isInApp = os === 'ios';
  expect(openLink.mock.calls).toEqual(isInApp ? [] : [[url]]);
  expect(top()).toMatchObject(isInApp ? { externalUrl: url } : { name: 'REMOTE_PLAY' });
  run((play) => play.setEmbeddedWebViewUrl(''));
  expect(top()).toMatchObject({ externalUrl: '' });
});

test('from the edit screen, close returns there once, even if the page responds late', async () => {
  const { run, wait, respond, screens } = open({ fromEditScreen: true });
  run((play) => play.goBack());
  run((play) => play.goBack());
  await wait(999);
  expect(screens()).toEqual(OPEN);
  await wait(1);
  respond('saved');
  expect(screens()).toEqual([...OPEN, 'SPACE_EDIT']);
});

test('an edit that is stored by now does not return to the edit screen', async () => {
  const stored = { ...createDummySpaceMin('s1'), name: 'Renamed' };
  const space = editSpace({ ...stored, name: 'Old' }, { name: 'Renamed', caption: 'Unsaved' });
  const node = { ...stored, comments: listOf('Comment', []), likes: listOf('Like', []) };
  const { wait, top } = open({
    space,
    fromEditScreen: true,
    respond: () => ({ getSpaceByID: { __typename: 'SpacePayload', id: 's1', node, userErrors: null } }),
  });
  await wait(0);
  expect(top()).toMatchObject({ passedInSpace: { caption: 'Unsaved', editedFields: ['caption'] } });
});

test.each<[string, Action, string[]]>([
  ['NOT NOW', (play) => play.goBack(), ['LANDING']],
  ['the back button', (play, pop) => play.screenHandle.handleBackPress(pop), ['LANDING']],
  [
    'a link in the overlay',
    (play) => play.guardedNavigator.pushScreen({ name: 'FLAGS' }),
    [...OPEN, 'FLAGS'],
  ],
])('with changes, %s leaves only after the save', async (_, leave, after) => {
  const { run, wait, respond, screens, sent } = open({ changedBy: ME.id });
  run(leave);
  await wait(5000);
  expect([sent, screens()]).toEqual([['APP_EVENT_ENABLE_UI', 'APP_EVENT_SAVE_CHECKPOINT'], OPEN]);
  respond('saved');
  expect(screens()).toEqual(after);
});

test.each(['fails', 'times out'])('when the save %s, the user chooses whether to leave', async (outcome) => {
  const { run, wait, respond, screens, show } = open({ changedBy: ME.id });
  run((play) => play.goBack());
  if (outcome === 'fails') respond('failed');
  await wait(10_000);
  expect([show.mock.calls.length, screens()]).toEqual([1, OPEN]);
  run(() => show.mock.calls[0]?.[2]?.find(({ text }) => text === 'Leave')?.onPress?.());
  expect(screens()).toEqual(['LANDING']);
});

test("the timer of the popup's save does not end the next save", async () => {
  const { run, wait, respond, screens, show } = open({ changedBy: ME.id });
  run((play) => play.save());
  respond('saved');
  await wait(900);
  run((play) => play.goBack());
  await wait(900);
  expect([show.mock.calls.length, screens()]).toEqual([0, OPEN]);
});

test('saving a pending remix goes on to the edit screen', () => {
  const space = { ...SPACE, state: 'REMIX_PENDING' } as SpaceMin;
  const { run, respond, screens } = open({ space, fromEditScreen: true, changedBy: ME.id });
  run((play) => play.save());
  respond('saved');
  expect(screens()).toEqual([...OPEN, 'SPACE_EDIT']);
});

test('the response to an earlier save does not end a later one, unless the page has been reloaded', async () => {
  const { run, wait, respond, screens } = open({ changedBy: ME.id });
  run((play) => play.save());
  await wait(1000);
  run((play) => play.goBack());
  respond('saved');
  expect(screens()).toEqual(OPEN);
  respond('saved');
  expect(screens()).toEqual(['LANDING']);

  const reloaded = open({ changedBy: ME.id });
  reloaded.run((play) => play.save());
  reloaded.run((play) => play.pageLoadedCb());
  await reloaded.wait(1000);
  reloaded.run((play) => play.goBack());
  reloaded.respond('saved');
  expect(reloaded.screens()).toEqual(['LANDING']);
});

test('a new video that was not requested can be requested again from the next screen', async () => {
  const { run, wait, respond, show, screens, countOf } = open({
    changedBy: ME.id,
    respond: () => new Error('refused'),
  });
  run((play) => play.confirmGenerateTrailerPopup());
  respond('saved');
  await wait(0);
  expect(screens()).toEqual(['LANDING']);
  run(() => show.mock.calls[0]?.[2]?.find(({ text }) => text === 'RETRY')?.onPress?.());
  await wait(0);
  expect([countOf('ReprocessSpaceTrailer'), show.mock.calls.length]).toEqual([2, 2]);
});

test('the republish popup lies over the survey', () => {
  const space = { ...createDummySpaceMin('s1'), creator: ME };
  renderSignedIn(<RemotePlayScreenComponent navigator={{} as never} space={space} />, {
    respond: () => new Promise(() => {}),
    flags: { enableMapSurvey: true },
  });
  const [survey, popup] = ['map_survey', 'republish_popup'].map((id) => screen.getByTestId(id));
  expect(survey?.compareDocumentPosition(popup as Node)).toBe(Node.DOCUMENT_POSITION_FOLLOWING);
});
