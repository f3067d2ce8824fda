import { expect, test } from 'vitest';
import { isHttpUrl } from './isHttpUrl';

test.each([
  ['https://example.com/a?b=c', true],
  ['HTTP://localhost:8080', true],
  ['javascript:alert(1)', false],
  [' javascript:alert(1)//https://', false],
  ['data:text/html,hello', false],
  ['file:///etc/hosts', false],
  ['http://', false],
  ['', false],
])('%s', (uri, expected) => expect(isHttpUrl(uri)).toBe(expected));
