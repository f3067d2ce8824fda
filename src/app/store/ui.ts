/*
 * Holds the interface state that screens share, such as open drawers and overlays, the selfie
 * view, the preview and the active tab's name. Actions without a value get their handlers from two
 * small factories, toggle and set, while those with a value have handlers of their own. The tabs'
 * visibility is a count, not a flag, so that overlapping requests to hide them add up.
 */
import { type ActionsOf, createReducer } from './createReducer';

export const uiActions = {
  toggleTopDrawer: () => ({ type: 'UI/TOGGLE_TOP_DRAWER' as const }),
  toggleSettingsScreen: () => ({ type: 'UI/TOGGLE_SETTINGS_SCREEN' as const }),
  toggleDebugScreen: () => ({ type: 'UI/TOGGLE_DEBUG_SCREEN' as const }),
  toggleHeaderAndFooter: () => ({ type: 'UI/TOGGLE_HEADER_AND_FOOTER' as const }),
  enterSelfieView: () => ({ type: 'UI/ENTER_SELFIE_VIEW' as const }),
  exitSelfieView: () => ({ type: 'UI/EXIT_SELFIE_VIEW' as const }),
  startUploadingAvatar: () => ({ type: 'UI/START_UPLOADING_AVATAR' as const }),
  stopUploadingAvatar: () => ({ type: 'UI/STOP_UPLOADING_AVATAR' as const }),
  showCameraButton: () => ({ type: 'UI/SHOW_CAMERA_BUTTON' as const }),
  hideCameraButton: () => ({ type: 'UI/HIDE_CAMERA_BUTTON' as const }),
  openPreviewScreen: () => ({ type: 'UI/OPEN_PREVIEW_SCREEN' as const }),
  closePreviewScreen: () => ({ type: 'UI/CLOSE_PREVIEW_SCREEN' as const }),
  setActiveTabName: (routeName: string) => ({ type: 'UI/SET_ACTIVE_TAB_NAME' as const, routeName }),
  // Separate from the preview screen's flag: closing the preview leaves the URI in place until
  // another value or null is set.
  setPreviewURI: (previewURI: string | null) => ({ type: 'UI/SET_PREVIEW_URI' as const, previewURI }),
  // Pair each false with a later true. From 1, two hides give -1, one show gives 0, which is still
  // hidden, and the second show gives 1.
  setShowVeskTabs: (value: boolean) => ({ type: 'UI/SET_SHOW_VESK_TABS' as const, value }),
  setIsRecordingClip: (value: boolean) => ({ type: 'UI/SET_IS_RECORDING_CLIP' as const, value }),
};

const initial = {
  activeTabName: '',
  previewURI: null as string | null,
  showPreviewScreen: false,
  isTopDrawerOpen: false,
  showDebugScreen: false,
  isInSelfieView: false,
  isUploadingAvatar: false,
  isRecordingClip: false,
  showCameraButton: false,
  showSettingsScreen: false,
  showHeaderAndFooter: true,
  /** Shown while above 0: several screens may hide them at once. */
  showVeskTabs: 1,
};
type UIState = typeof initial;
/**
 * Maps each boolean field to its own name and the others to never, then takes the union. This
 * keeps toggle and set from being given activeTabName or the showVeskTabs count.
 */
type Switch = { [Field in keyof UIState]: UIState[Field] extends boolean ? Field : never }[keyof UIState];

/**
 * Fixes the field when the table is built and returns the handler. The result depends on the
 * current value, so dispatching twice restores the first state.
 */
const toggle = (field: Switch) => (state: UIState) => ({ ...state, [field]: !state[field] });
/**
 * Unlike toggle, repeating the action leaves the field at the same value.
 */
const set = (field: Switch, value: boolean) => (state: UIState) => ({ ...state, [field]: value });

/**
 * The keys must match the creators' type strings. The handler table's type makes its entries
 * optional, so an action left out here would compile and change nothing.
 */
export const ui = createReducer<UIState, ActionsOf<typeof uiActions>>(initial, {
  'UI/TOGGLE_TOP_DRAWER': toggle('isTopDrawerOpen'),
  'UI/TOGGLE_SETTINGS_SCREEN': toggle('showSettingsScreen'),
  'UI/TOGGLE_DEBUG_SCREEN': toggle('showDebugScreen'),
  'UI/TOGGLE_HEADER_AND_FOOTER': toggle('showHeaderAndFooter'),
  'UI/ENTER_SELFIE_VIEW': set('isInSelfieView', true),
  'UI/EXIT_SELFIE_VIEW': set('isInSelfieView', false),
  'UI/START_UPLOADING_AVATAR': set('isUploadingAvatar', true),
  'UI/STOP_UPLOADING_AVATAR': set('isUploadingAvatar', false),
  'UI/SHOW_CAMERA_BUTTON': set('showCameraButton', true),
  'UI/HIDE_CAMERA_BUTTON': set('showCameraButton', false),
  'UI/OPEN_PREVIEW_SCREEN': set('showPreviewScreen', true),
  'UI/CLOSE_PREVIEW_SCREEN': set('showPreviewScreen', false),
  'UI/SET_ACTIVE_TAB_NAME': (state, { routeName }) => ({ ...state, activeTabName: routeName }),
  'UI/SET_PREVIEW_URI': (state, { previewURI }) => ({ ...state, previewURI }),
  'UI/SET_IS_RECORDING_CLIP': (state, { value }) => ({ ...state, isRecordingClip: value }),
  'UI/SET_SHOW_VESK_TABS': (state, { value }) => ({
    ...state,
    showVeskTabs: state.showVeskTabs + (value ? 1 : -1),
  }),
});
