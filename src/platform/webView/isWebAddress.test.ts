import { expect, test } from 'vitest';
import { isWebAddress } from './isWebAddress';

test.each([
  ['https://example.com/a?b=c', true],
  ['HTTP://localhost:8080', true],
  ['javascript:alert(1)', false],
  [' javascript:alert(1)//https://', false],
  ['data:text/html,hello', false],
  ['file:///etc/hosts', false],
  ['http://', false],
  ['', false],
])('%s', (uri, isOne) => expect(isWebAddress(uri)).toBe(isOne));
