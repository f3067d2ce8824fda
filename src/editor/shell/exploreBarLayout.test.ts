import { expect, test } from 'vitest';
import {
  getAvatarPlacement,
  getCornerInset,
  getSpacerSize,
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
