import { expect, test } from 'vitest';
import {
  getAvatarPlacement,
  getBarPlacement,
  getCornerInset,
  getSpacerSize,
  getTutorialOffset,
  SLOT_SIZE,
  TOGGLE_WIDTH,
} from './exploreBarLayout';

test.each([340, 360, 375, 390, 430])('the controls at the top do not touch at a width of %i', (width) => {
  const toggleLeft = (width - TOGGLE_WIDTH) / 2;
  const helpLeft = toggleLeft - getSpacerSize('MobileWeb', width, true) - SLOT_SIZE;
  const gaps = [
    helpLeft - (getCornerInset(width) + SLOT_SIZE),
    toggleLeft - (helpLeft + SLOT_SIZE),
    toggleLeft - (Number(getAvatarPlacement('AR', width, true).left) + SLOT_SIZE),
  ];
  expect(Math.min(...gaps)).toBeGreaterThanOrEqual(4);
});

test('in AR, the controls at the top neither overlap nor leave a canvas of 320', () => {
  const width = 320;
  const toggleLeft = (width - TOGGLE_WIDTH) / 2;
  const bar = { isDesktop: false, isAR: true, canEdit: true, hasCameraModes: false, width };
  const helpLeft = toggleLeft - getSpacerSize('AR', width, true) - SLOT_SIZE + getTutorialOffset(bar);
  const avatarLeft = Number(getAvatarPlacement('AR', width, true).left);
  const edges = [0, helpLeft, helpLeft + SLOT_SIZE, avatarLeft, avatarLeft + SLOT_SIZE, toggleLeft];
  expect(edges).toEqual(edges.toSorted((a, b) => a - b));
});

test.each([320, 390, 1280])(
  "on a shared link's page the avatar switch is the first of a centered row at %i",
  (width) => {
    const bar = getBarPlacement('SharedLink', width);
    const spacer = getSpacerSize('SharedLink', width, false);
    const barCenter = (Number(bar.left) + width) / 2;
    const helpLeft = barCenter - spacer - SLOT_SIZE;
    const avatar = getAvatarPlacement('SharedLink', width, false);
    expect([avatar.top, Number(avatar.left) + SLOT_SIZE + 2 * spacer]).toEqual([bar.top, helpLeft]);
    expect(Number(avatar.left) + (barCenter + spacer + SLOT_SIZE)).toBe(width);
  },
);
