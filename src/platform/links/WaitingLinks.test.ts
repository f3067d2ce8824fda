import { expect, test } from 'vitest';
import { WaitingLinks } from './WaitingLinks';

test('links are queued until there is a subscriber, newest last, and delivered once', () => {
  const links = new WaitingLinks();
  const followed: string[] = [];
  const follow = () => links.follow((url) => followed.push(url));
  for (const url of ['a', 'b', 'a']) links.arrive(url);
  const end = follow();
  links.arrive('c');
  end();
  links.arrive('d');
  expect(followed).toEqual(['b', 'a', 'c']);
  follow();
  expect(followed).toEqual(['b', 'a', 'c', 'd']);
});
