/*
 * Mounts screens on a navigator for tests, with the service, uploads, analytics, map and back
 * button replaced by fakes. `renderScreens` swaps the platform modules first, then builds the
 * navigator, renders it inside the contexts that the screens read, and pushes the rest of the
 * stack. The returned handle drives the result: it pushes screens, presses back, swaps the
 * sessions and reads what was recorded. The arrays of requests and back listeners are shared
 * between the fakes and that handle.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { createRef } from 'react';
import { vi } from 'vitest';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { NetworkStateContext } from '#/app/contexts/NetworkStateContext';
import {
  type UploadActions,
  UploadActionsContext,
  UploadManagerContext,
} from '#/app/contexts/UploadManagerContext';
import {
  NavigatorBuilder,
  type NavigatorInstance,
  type ScreenComponent,
} from '#/app/navigation/NavigatorBuilder';
import { NETWORK_STATES } from '#/core/constants/accountConstants';
import { createLocalFlagsManager } from '#/core/flags/createLocalFlagsManager';
import { FlagsProvider } from '#/core/flags/FlagsContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import type { VeskAnalytics } from '#/core/telemetry/VeskAnalytics';
import type { ScreenDescriptor } from '#/core/types/ScreenDescriptor';
import { UNKNOWN_CAPTURE, type UploadSession } from '#/core/types/UploadSession';
import { GraphQLClientProvider } from '#/data/client/GraphQLClientContext';
import { createDummySpace, createDummyUserProfileFragment } from '#/data/dummyCreators';
import { listOf, mockService } from '#/data/testing/mockService';
import type { SpaceMin } from '#/data/types';
import { backButton } from '#/platform/backButton';
import { maps } from '#/platform/map';
import { replace } from '#/platform/testing/replace';

export const USER = createDummyUserProfileFragment('me', 'maker');

/**
 * Added to a `SpaceMin` in the answer to a query by ID, which returns more than the list does.
 */
const { comments, likes } = createDummySpace();

const POI = { id: 'p', name: 'Old yard', latitude: 52, longitude: 13, city: 'Berlin', state: 'BE' };

/**
 * `fields` replaces top-level keys only: passing `spaceCreationState` drops the default name and
 * place unless the caller includes them.
 */
export const sessionOf = (fields: Partial<UploadSession> = {}): UploadSession => ({
  identifier: 'capture',
  state: 'NOT_UPLOADING',
  spaceCreationState: { ...UNKNOWN_CAPTURE, name: 'Court', poi: POI },
  error: null,
  progress: null,
  ...fields,
});

interface Options {
  /** From the bottom to the top. */
  stack: ScreenDescriptor[];
  flags?: Parameters<typeof createLocalFlagsManager>[0];
  sessions?: UploadSession[];
  /** The spaces that the mock service returns. */
  spaces?: SpaceMin[];
  isOffline?: boolean;
  /** The service never responds. */
  isSilent?: boolean;
  /** Responds to mutations. Return an error to reject one. */
  mutate?(request: Parameters<Parameters<typeof mockService>[0]>[0]): unknown;
}

/**
 * Takes the last match, since a text can appear more than once in the document. `getAllByText`
 * throws when nothing matches, so the cast does not hide a missing element.
 */
export const press = (text: string) => fireEvent.click(screen.getAllByText(text).at(-1) as HTMLElement);

/** Renders screens on a real navigator, with fake captures and a fake service. Other screens are blank. */
export function renderScreens(screens: Record<string, ScreenComponent>, options: Options) {
  const { stack, flags = {}, spaces = [], isOffline, isSilent, mutate } = options;
  // Kept in order of subscription; `pressBack` calls just the last listener and ignores its
  // result.
  const backListeners: (() => boolean)[] = [];
  replace(backButton, {
    onPress(listener) {
      backListeners.push(listener);
      return () => void backListeners.splice(backListeners.indexOf(listener), 1);
    },
  });
  // The promise never settles, so map pictures stay pending and cannot update the tree midway
  // through a test.
  replace(maps, { snapshot: () => new Promise(() => {}) });
  // Requests are told apart by their shape, and the order of the checks matters: an `input` marks
  // a mutation, `SpaceDelete` is matched by name before the ID is looked at, no `id` means the
  // list, and the remaining case asks for one space.
  const { client, requests } = mockService((request) => {
    if (isSilent) return new Promise(() => {});
    const { id, input } = request.variables;
    // The fallback applies when `mutate` is absent or returns null or undefined. It answers with
    // the stored space of that ID, without applying the edits from the input.
    if (input) return mutate?.(request) ?? { updateSpace: spaces.find((space) => space.id === input.id) };
    if (request.operationName === 'SpaceDelete') return mutate?.(request);
    if (!id) return { getSpaces: listOf('Space', spaces, { totalCount: spaces.length }) };
    const found = spaces.find((space) => space.id === id);
    // An unknown ID answers with a null node and no user errors, not with a rejected request.
    const node = found ? { ...found, comments, likes } : null;
    return { getSpaceByID: { __typename: 'SpacePayload', id, node, userErrors: null } };
  });

  const builder = new NavigatorBuilder();
  for (const [name, component] of Object.entries(screens)) builder.setComponent({ name }, component);
  // The cast asserts that the stack is not empty. Just the bottom screen goes to the builder; the
  // others are pushed after rendering, because the navigator ref is empty until then.
  const [initialScreen, ...rest] = stack as [ScreenDescriptor, ...ScreenDescriptor[]];
  const Stack = builder.build({ initialScreen, defaultScreen: { name: 'LANDING' } });
  const navigator = createRef<NavigatorInstance>();
  const logEvent = vi.fn();
  const analytics = { logEvent, setCurrentScreen() {} } as unknown as VeskAnalytics;
  const uploads = {
    updateSpaceCreationState: vi.fn(async () => {}),
    initiateUpload: vi.fn(async () => {}),
    deleteSession: vi.fn(async () => {}),
    resetSession: vi.fn(),
    // Only the session ID 'local' maps to a capture, the one that `sessionOf` creates by default,
    // so a test opts in by giving a space that ID.
    findIdentifierForSessionID: (sessionID) => (sessionID === 'local' ? 'capture' : null),
  } satisfies Partial<UploadActions>;
  const actions = uploads as unknown as UploadActions;
  const networkState = isOffline ? NETWORK_STATES.OFFLINE : NETWORK_STATES.ONLINE;
  const network = { networkState, goOnline() {}, goOffline() {}, retry() {} };
  const manager = createLocalFlagsManager(flags);
  // Created once, outside `tree`, so a rerender passes the same element and React skips the
  // navigator unless a context read below has changed. That lets tests measure what a session
  // update re-renders.
  const content = <Stack ref={navigator} />;
  const tree = (sessions: UploadSession[]) => (
    <GraphQLClientProvider client={client}>
      <FlagsProvider manager={manager}>
        <AnalyticsContext value={analytics}>
          <LoggedInContext value={USER}>
            <NetworkStateContext value={network}>
              <UploadActionsContext value={actions}>
                <UploadManagerContext value={{ ...actions, sessions }}>{content}</UploadManagerContext>
              </UploadActionsContext>
            </NetworkStateContext>
          </LoggedInContext>
        </AnalyticsContext>
      </FlagsProvider>
    </GraphQLClientProvider>
  );
  const { rerender } = render(tree(options.sessions ?? [sessionOf()]));
  const push = (...args: Parameters<NavigatorInstance['pushScreen']>) =>
    act(() => void navigator.current?.pushScreen(...args));
  for (const descriptor of rest) push(descriptor);

  return {
    uploads,
    logEvent,
    push,
    pressBack: () => act(() => void backListeners.at(-1)?.()),
    // Replaces the whole list with one session built from the defaults, so fields set by an
    // earlier call do not carry over.
    setSession: (fields: Partial<UploadSession>) => rerender(tree([sessionOf(fields)])),
    setSessions: (sessions: UploadSession[]) => rerender(tree(sessions)),
    top: () => navigator.current?.getTop().screen,
    isAtRest: () => navigator.current?.getTop().transitionState === 'AT_REST',
    /** The inputs of the mutations so far. */
    inputs: () => requests.flatMap(({ variables }) => variables.input ?? []),
  };
}
