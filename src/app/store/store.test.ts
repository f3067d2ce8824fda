/*
 * Exercises the slices through the combined reducer and the real middleware: actions go in through
 * dispatch, and results are read back with getState. Each test creates its own store, so no state
 * carries over from one to the next.
 */
import { expect, test } from 'vitest';
import { ARActionCreators } from './ar';
import { BrowserActionCreators } from './browser';
import { actions, createAppStore } from './store';
import { UploadActionCreators } from './upload';

const { addUploadSessions, setUploadSessionState, removeUploadSession } = UploadActionCreators;
const { addTab, deleteTab, clearTabs, setActiveTab } = BrowserActionCreators;

test("uploads: a session's latest entry comes first and replaces older ones", () => {
  const store = createAppStore();
  // Read anew on each call, because a dispatch replaces the array instead of changing it.
  const sessions = () => store.getState().upload.sessions;
  store.dispatch(setUploadSessionState({ id: 7, state: 'UPLOADING', progress: 0.5 }));
  // The repeated 5 collapses into one entry, and 7 loses its UPLOADING state because the added
  // entry wins. The order follows the ids given.
  store.dispatch(addUploadSessions([5, 7, 5]));
  expect(sessions()).toEqual([
    { id: 5, state: 'NOT_UPLOADING', progress: null },
    { id: 7, state: 'NOT_UPLOADING', progress: null },
  ]);
  // An update also moves the session to the front.
  store.dispatch(setUploadSessionState({ id: 7, state: 'FINISHED', progress: null }));
  expect(sessions().map(({ id }) => id)).toEqual([7, 5]);
  store.dispatch(removeUploadSession(7));
  expect(sessions().map(({ id }) => id)).toEqual([5]);
});

// The columns are the case name, the tab made active, the key to delete and the key expected to be
// active afterwards. The three added tabs get keys 0, 1 and 2.
test.each([
  ['the active middle tab', '1', '1', '2'],
  ['the active last tab', '2', '2', '1'],
  ['an inactive tab', '1', '0', '1'],
  ['an unknown tab', '1', '9', '1'],
])('browser: closing %s', (_, shown, closed, next) => {
  const store = createAppStore();
  for (const tab of ['a', 'b', 'c']) store.dispatch(addTab(tab));
  store.dispatch(setActiveTab(shown));
  store.dispatch(deleteTab(closed));
  expect(store.getState().browser.activeTabKey).toBe(next);
});

test('browser: keys are never reused, and without tabs none is active', () => {
  const store = createAppStore();
  store.dispatch(addTab('a'));
  store.dispatch(deleteTab('0'));
  expect(store.getState().browser.activeTabKey).toBe('');
  store.dispatch(clearTabs());
  store.dispatch(addTab('b'));
  // Neither deleting nor clearing resets the counter, so the second tab gets key 1.
  expect(store.getState().browser.tabs).toEqual([{ tab: 'b', key: '1' }]);
});

test('sign-up values are saved and cleared without touching the rest', async () => {
  const store = createAppStore();
  store.dispatch(actions.auth.onLoginSuccess({ id: '1' }));
  const saved = await store.dispatch(actions.auth.saveFieldValue('email', 'someone@example.com'));
  expect(saved.email).toBe('someone@example.com');
  store.dispatch(actions.auth.clearFieldValues());
  expect(store.getState().auth).toMatchObject({ email: null, isLoggedIn: true, user: { id: '1' } });
});

test('environment lighting is stored negated, and unknown actions change nothing', () => {
  const store = createAppStore();
  store.dispatch(ARActionCreators.setEnvironmentLighting(false));
  expect(store.getState().ar.config.disableEnvironmentLighting).toBe(true);
  const before = store.getState();
  // Plain objects inherit a property named constructor. A handler lookup on an object literal
  // would find that function, while the reducers' Map finds nothing and the state keeps its
  // identity.
  store.dispatch({ type: 'constructor' });
  expect(store.getState()).toBe(before);
});
