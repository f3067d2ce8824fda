import { describe, expect, test } from 'vitest';
import { createCompletionState, findWord, insertName } from './completion';
import { RichTextParser } from './RichTextParser';

const LETTERS = { m: 'mention', h: 'hashtag', l: 'link', t: 'text' } as const;

test.each<[text: string, parseLinks: boolean, tokens: string[]]>([
  ['Nice @Someone see #Park', false, ['t:Nice ', 'm:@Someone', 't: see ', 'h:#Park']],
  ['abc@def', false, ['t:abc', 'm:@def']],
  ['#a#b', false, ['t:', 'h:#a', 't:', 'h:#b']],
  ['#a#b', true, ['h:#a', 'h:#b']],
  ['at https://a-b.org/x, or', false, ['t:at https://a-b.org/x, or']],
  ['at https://a-b.org/x, or', true, ['t:at ', 'l:https://a-b.org/x,', 't: or']],
  ['HTTP://www.x.io www.ab.io', true, ['t:', 'l:HTTP://www.x.io', 't: ', 'l:www.ab.io']],
  ['http://wwwx.io example.com', true, ['t:http://wwwx.io example.com']],
  ['www.place.org/a#b', true, ['t:', 'l:www.place.org/a', 'h:#b']],
  ['', true, []],
])('tokenizes %j (links: %s)', (text, parseLinks, tokens) => {
  const parsed = new RichTextParser(parseLinks).parseText(text);
  expect(parsed.map((token) => token.text).join('')).toBe(text);
  expect(parsed).toEqual(
    tokens.map((token) => ({ type: LETTERS[token[0] as keyof typeof LETTERS], text: token.slice(2) })),
  );
});

/** Parses a string whose selection is marked by bars. A single bar is a caret. */
function write(marked: string, enableHashTags = true) {
  const [before = '', selected = '', after] = marked.split('|');
  const text = after === undefined ? before + selected : before + selected + after;
  const start = before.length;
  const end = after === undefined ? start : start + selected.length;
  return findWord({ ...createCompletionState(text), selection: { start, end } }, enableHashTags);
}

describe('the word at the caret', () => {
  test.each([
    ['hi @us|', '@us'],
    ['hi |@us', '@us'],
    ['hi @u|s| and', '@us'],
    ['hi @us |', ''],
    ['hi @us| an|d', ''],
    ['@a|#b', '@a'],
    ['@a#b|', '#b'],
    ['@a|@b', '@a'],
    ['@|@b', '@b'],
    ['@|', ''],
    ['@| a', ''],
    ['a@b_c-9|!', '@b_c-9'],
  ])('%s', (marked, word) => {
    const { userSearchText, hashSearchText, searchTextIndex, text } = write(marked);
    const found = userSearchText ? `@${userSearchText}` : hashSearchText && `#${hashSearchText}`;
    expect(found).toBe(word);
    if (word) expect(text.startsWith(word, searchTextIndex)).toBe(true);
  });

  test('is a hashtag only when hashtags are enabled', () => {
    expect(write('see #pa|', false).hashSearchText).toBe('');
  });
});

test.each([
  ['hi @us|', 'user1', undefined, 'hi @user1 '],
  ['@u|s and more', 'user1', undefined, '@user1 and more '],
  ['see #pa|', 'Park', 10, 'see #Park '],
  ['see #pa|', 'Parks', 10, 'see #pa'],
])('%s completed with %s', (marked, name, maxLength, text) => {
  const before = write(marked);
  const after = insertName(before, name, maxLength);
  expect(after.text).toBe(text);
  expect(after === before).toBe(text === before.text);
  expect(after.userSearchText + after.hashSearchText === '').toBe(after !== before);
});
