import { expect, test } from 'vitest';
import { SignupValidators } from '../SignupValidators';
import { dateOrder, formatDateDigits, parseDateDigits } from './dates';
import { isOldEnough } from './SignUp';
import { suggestUsername } from './suggestUsername';

test.each([
  ['', true],
  ['First-Name O’Last', true],
  ['名 前', true],
  ['   ', false],
  ['two  blanks', false],
  ['a@b', false],
  ['back\\slash', false],
  ['Name 🦄', false],
])('name %j: %s', (name, valid) => expect(SignupValidators.name(name)).toBe(valid));

test.each([
  ['Name_1-b', true],
  ['', false],
  ['adä', false],
  ['a b', false],
])('username %j: %s', (name, valid) => expect(SignupValidators.username(name)).toBe(valid));

test("dates follow the locale's order, and must exist", () => {
  const german = dateOrder('de-DE');
  expect(parseDateDigits('29022024', german)).toBe('2024-02-29');
  expect(parseDateDigits('29022023', german)).toBeUndefined();
  expect(parseDateDigits('02292024', dateOrder('en-US'))).toBe('2024-02-29');
  expect(parseDateDigits('01011099', german)).toBeUndefined();
  expect(formatDateDigits('2024-02-29', german)).toBe('29022024');
});

test('the minimum age is thirteen, from the birthday on', () => {
  const today = new Date(2026, 5, 15);
  expect(isOldEnough('2013-06-15', today)).toBe(true);
  expect(isOldEnough('2013-06-16', today)).toBe(false);
});

test('the suggested username is valid', () => {
  expect(suggestUsername('Ünï  O’Name-Ł ')).toBe('uni_o_name');
  expect(suggestUsername('名前')).toBe('');
});
