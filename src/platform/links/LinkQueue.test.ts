import { expect, test } from 'vitest';
import { LinkQueue } from './LinkQueue';

test('links are queued until there is a subscriber, newest last, and delivered once', () => {
  const links = new LinkQueue();
  const received: string[] = [];
  const subscribe = () => links.subscribe((url) => received.push(url));
  for (const url of ['a', 'b', 'a']) links.push(url);
  const unsubscribe = subscribe();
  links.push('c');
  unsubscribe();
  links.push('d');
  expect(received).toEqual(['b', 'a', 'c']);
  subscribe();
  expect(received).toEqual(['b', 'a', 'c', 'd']);
});
