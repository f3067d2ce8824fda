import { expect, test } from 'vitest';
import { ScreenStack } from '#/app/navigation/ScreenStack';
import type { ScreenDescriptor } from '#/core/types/ScreenDescriptor';
import { openScreen } from './openScreen';

const REGISTERED = ['SPACE_FEED', 'PROFILE', 'SPACE_LOG', 'AR_PLAY'];

test.each([
  ['a screen', 'SPACE_FEED', { name: 'PROFILE', userID: 'u1' }, ['SPACE_FEED', 'PROFILE']],
  ['an unknown screen', 'SPACE_FEED', { name: 'constructor' }, ['SPACE_FEED']],
  ['nothing', 'SPACE_FEED', undefined, ['SPACE_FEED']],
  ['the camera', 'SPACE_FEED', { name: 'AR_PLAY' }, ['SPACE_FEED', 'AR_PLAY']],
  ['the camera during a capture', 'SPACE_LOG', { name: 'AR_PLAY' }, ['SPACE_LOG']],
])('a link to %s, from %s', (_, start, target, names) => {
  const stack = new ScreenStack({
    initialScreen: { name: start } as ScreenDescriptor,
    defaultScreen: { name: start } as ScreenDescriptor,
    isRegistered: (name) => REGISTERED.includes(name),
  });
  openScreen(stack, target);
  expect(stack.getEntries().map(({ screen }) => screen.name)).toEqual(names);
});
