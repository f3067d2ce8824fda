import { act, render, renderHook, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import type { LocalizedAnchors } from '#/host/platform/arSession';
import { Emitter } from '#/platform/events/Emitter';
import type { TrackingSession } from './localizationTypes';
import { SimpleLocalizationHelper } from './SimpleLocalizationHelper';
import { useAnchor } from './useAnchor';

function createSession({ accepts = true } = {}) {
  let nextHandle = 0;
  const session = {
    emitter: new Emitter() as TrackingSession['emitter'],
    halcyraClient: { before: async () => {} },
    anchorIsLocalized: vi.fn(() => false),
    rescindTrackingRequest: vi.fn(),
    requestTrackingToAnchor: vi.fn<TrackingSession['requestTrackingToAnchor']>(
      async (_anchor, _options, onHandle) => {
        onHandle(nextHandle++);
        return accepts;
      },
    ),
  };
  return session;
}

function showHelper(arSession: TrackingSession) {
  const setLocalized = vi.fn();
  const props = {
    anchor: 'a',
    arSession,
    setLocalized,
    showLocalizationCheat: false,
    useFaissLocalizer: true,
  };
  return { setLocalized, ...render(<SimpleLocalizationHelper {...props} />) };
}

const flush = () => act(async () => {});

test('reports each change until it is unmounted, then rescinds its handle, even handle 0', async () => {
  const session = createSession();
  const { setLocalized, unmount } = showHelper(session);
  await flush();
  session.anchorIsLocalized.mockReturnValue(true);
  const update = () => session.emitter.emit('LOCALIZED_ANCHORS_UPDATED', {} as LocalizedAnchors);
  act(update);
  unmount();
  update();
  expect(setLocalized.mock.calls).toEqual([[false], [true]]);
  expect(session.rescindTrackingRequest).toHaveBeenCalledExactlyOnceWith(0);
});

test('makes no request when it is unmounted while the token is renewed', async () => {
  const session = createSession();
  showHelper(session).unmount();
  await flush();
  expect(session.requestTrackingToAnchor).not.toHaveBeenCalled();
});

test('shows a refused request', async () => {
  showHelper(createSession({ accepts: false }));
  await screen.findByText('Something went wrong');
});

test('choosing another preview cancels the previous request, even one that was not made yet', async () => {
  const session = createSession();
  const { rerender } = renderHook((anchorID) => useAnchor(session, 'a', anchorID), { initialProps: 'first' });
  rerender('second');
  await flush();
  expect(session.requestTrackingToAnchor.mock.calls.map((call) => call[3])).toEqual(['first', 'second']);
  expect(session.rescindTrackingRequest).toHaveBeenCalledExactlyOnceWith(0);
});
