import type { ViewStyle } from 'react-native';
import { Colors } from '#/ui/panelKit/Colors';
import { Constants } from '#/ui/panelKit/Constants';
import type { ExploreMode } from './exploreMode';

export const SLOT_SIZE = 48;
export const SLOT = { width: SLOT_SIZE, height: SLOT_SIZE, borderRadius: Constants.innerRadius };

/** Below this canvas width, the desktop bars shift to stay on screen. */
const DESKTOP_WIDTH = 787;
/** The canvas widths between which the mobile bars' gaps grow. In a wider window the buttons stay together. */
const MOBILE_WIDTH = { min: 370, max: 440 };

export const TOGGLE_WIDTH = 124;
/** The smallest gap between two controls at the top of the view. */
const MIN_GAP = 4;
const CORNER_INSET = 24;
/** The gap between the buttons on a shared link's page, which are in one row. */
const LINK_GAP = 12;

/** Returns the side inset of the controls in the corners. On a narrow canvas they move outward to clear the bar. */
export function getCornerInset(width: number): number {
  const row = TOGGLE_WIDTH + 4 * (SLOT_SIZE + MIN_GAP);
  return Math.max(0, Math.min(CORNER_INSET, (width - row) / 2));
}

const MOBILE_MODES: readonly ExploreMode[] = ['AR', 'MobileNative', 'MobileWeb', 'SharedLink'];
const isMobile = (mode: ExploreMode) => MOBILE_MODES.includes(mode);

/** Returns the box of one of the explore bar's slots, with the background of the explore mode. */
export function getExploreBarBackgroundStyle(mode: ExploreMode) {
  const flatColor = isMobile(mode) ? Colors.mobileWebUIBackground : Colors.desktopWebUIBackground;
  return { ...SLOT, backgroundColor: mode === 'AR' ? Colors.arNativeUIBackground : flatColor };
}

/** Returns false where the View/Edit switch has to be stacked to fit. */
export function isRowLayout(mode: ExploreMode, width: number): boolean {
  return !((mode === 'DesktopMobile' && width <= 466) || (mode === 'DesktopWeb' && width <= 594));
}

export function getBarPlacement(mode: ExploreMode, width: number): ViewStyle {
  const bottomEdgeAt = (y: number): ViewStyle => ({
    top: 0,
    height: y + (isRowLayout(mode, width) ? 0 : 50),
    alignItems: 'flex-end',
  });
  const centered: ViewStyle = { left: 0, right: 0, justifyContent: 'center' };
  const middle = width / 2 + Math.max(0, DESKTOP_WIDTH - width) / 2;
  switch (mode) {
    case 'AR':
      return { top: 60, ...centered };
    case 'MobileNative':
    case 'None':
      return { top: 44, left: 0 };
    case 'MobileWeb':
      return { ...bottomEdgeAt(92), ...centered };
    case 'SharedLink':
      // Leaves room for the avatar switch, the first button of the row.
      return { top: 20, ...centered, left: SLOT_SIZE + LINK_GAP };
    case 'DesktopMobile':
      return { ...bottomEdgeAt(width < 400 ? 130 : 70), right: middle - 184 };
    case 'DesktopWeb':
      return { ...bottomEdgeAt(96), right: middle - 100 };
  }
}

/** Returns the gap on each side of the View/Edit switch. */
export function getSpacerSize(mode: ExploreMode, width: number, canEdit: boolean): number {
  if (mode === 'SharedLink') return LINK_GAP / 2;
  if (!isMobile(mode)) return 14;
  const extraWidth = Math.min(width, MOBILE_WIDTH.max) - MOBILE_WIDTH.min;
  return Math.max(MIN_GAP, (4 + 0.5 * extraWidth + (canEdit ? 0 : 38 - 0.1 * extraWidth)) / 2);
}

/** Returns the avatar switch's position: beside the help button in AR and without the app, or else below the menu button. */
export function getAvatarPlacement(mode: ExploreMode, width: number, canEdit: boolean): ViewStyle {
  switch (mode) {
    case 'AR': {
      const helpSlotRight = (width - (canEdit ? TOGGLE_WIDTH : 0)) / 2 - getSpacerSize(mode, width, canEdit);
      const offset = getTutorialOffset({
        isDesktop: false,
        isAR: true,
        canEdit,
        hasCameraModes: false,
        width,
      });
      // On a narrow canvas it ends where the View/Edit switch starts.
      const max = canEdit ? (width - TOGGLE_WIDTH) / 2 - SLOT_SIZE : width;
      return { top: 60, left: Math.min(max, helpSlotRight + offset + 6) };
    }
    case 'MobileNative':
    case 'None':
      return { top: 120, left: 19 };
    case 'SharedLink':
      return { top: 20, left: width / 2 - 1.5 * SLOT_SIZE - LINK_GAP };
    case 'MobileWeb':
      return { top: 152 - SLOT_SIZE, left: getCornerInset(width) };
    case 'DesktopMobile':
      return { top: 132 - SLOT_SIZE, left: 22 };
    case 'DesktopWeb':
      return { top: 150 - SLOT_SIZE, left: 48 };
  }
}

/** Returns the horizontal shift of the help button, which makes up for the items that are missing. */
export function getTutorialOffset(bar: {
  isDesktop: boolean;
  isAR: boolean;
  canEdit: boolean;
  hasCameraModes: boolean;
  /** The canvas width. */
  width: number;
}): number {
  if (bar.isDesktop) return 0;
  // The button must not leave a narrow canvas.
  if (bar.isAR)
    return bar.canEdit ? Math.max(-60, (TOGGLE_WIDTH - bar.width) / 2 + SLOT_SIZE + MIN_GAP) : -96;
  return bar.canEdit || bar.hasCameraModes ? 0 : -30;
}
