/*
 * Tracks the open tabs, the active one and whether the tabs are shown. A new tab becomes active at
 * once under a fresh key, and closing the active tab passes activation to a neighbour. Visibility
 * is a running count, so each request to hide has to be matched by one to show.
 */
import { type ActionsOf, createReducer } from './createReducer';

export const BrowserActionCreators = {
  addTab: (tab: unknown) => ({ type: 'BROWSER/ADD_TAB' as const, tab }),
  deleteTab: (tabKey: string) => ({ type: 'BROWSER/DELETE_TAB' as const, tabKey }),
  clearTabs: () => ({ type: 'BROWSER/CLEAR_TABS' as const }),
  setActiveTab: (tabKey: string) => ({ type: 'BROWSER/SET_ACTIVE_TAB' as const, tabKey }),
  setTabsVisibility: (visibility: boolean) => ({ type: 'BROWSER/SET_TABS_VISIBILITY' as const, visibility }),
};

const initial = {
  remotePlayPost: null as unknown,
  tabs: [] as { tab: unknown; key: string }[],
  backgroundedTabKeys: [] as string[],
  activeTabKey: '',
  /** Shown while above 0. */
  tabsVisible: 1,
  /** The key of the next tab. Keys are never reused. */
  nextKey: 0,
};
type BrowserState = typeof initial;

/** Closing the active tab activates the next one, else the previous one. */
function deleteTab(state: BrowserState, key: string): BrowserState {
  // Taken before the filter: afterwards the same index points at the tab that followed the closed
  // one.
  const index = state.tabs.findIndex((tab) => tab.key === key);
  if (index < 0) return state;
  const tabs = state.tabs.filter((tab) => tab.key !== key);
  if (state.activeTabKey !== key) return { ...state, tabs };
  // With tabs 0, 1 and 2, closing active tab 1 finds key 2 at index 1. Closing active tab 2 finds
  // nothing at index 2 and falls back to the last tab, key 1. With no tabs left the key is empty.
  return { ...state, tabs, activeTabKey: (tabs[index] ?? tabs.at(-1))?.key ?? '' };
}

export const browser = createReducer<BrowserState, ActionsOf<typeof BrowserActionCreators>>(initial, {
  'BROWSER/ADD_TAB': (state, { tab }) => {
    // CLEAR_TABS leaves nextKey alone, so an old key cannot match a newer tab.
    const key = String(state.nextKey);
    return { ...state, tabs: [...state.tabs, { tab, key }], activeTabKey: key, nextKey: state.nextKey + 1 };
  },
  'BROWSER/DELETE_TAB': (state, { tabKey }) => deleteTab(state, tabKey),
  'BROWSER/CLEAR_TABS': (state) => ({ ...state, tabs: [], backgroundedTabKeys: [], activeTabKey: '' }),
  'BROWSER/SET_ACTIVE_TAB': (state, { tabKey }) => ({ ...state, activeTabKey: tabKey }),
  'BROWSER/SET_TABS_VISIBILITY': (state, { visibility }) => ({
    ...state,
    tabsVisible: state.tabsVisible + (visibility ? 1 : -1),
  }),
});
