/*
 * Times word completion during typing and rich-text parsing on one shared caption, each beside a
 * few lines of plain string code as the baseline. Both measurements start from `CAPTION`, so a
 * change to it shifts both results.
 */
import { createCompletionState, findWord } from '../src/ui/richText/completion';
import { RichTextParser } from '../src/ui/richText/RichTextParser';
import { type Benchmark, type Measurement, time } from './Benchmark';

const LENGTH = 2000;
const CAPTION = 'Light in the #courtyard, with @gardener and @walker at www.example.org '
  .repeat(LENGTH)
  .slice(0, LENGTH);
const TYPED = ' and again with @someone_else, see #spring'.repeat(20);

/** Each keystroke changes the text and moves the caret; both trigger a lookup of the word at the caret. */
function typing(): Measurement {
  const ms = time(() => {
    let writing = createCompletionState(CAPTION);
    for (const character of TYPED) {
      // The state from each lookup goes into the next, so text and caret build up as in one
      // editing session.
      writing = findWord({ ...writing, text: writing.text + character }, true);
      const caret = writing.text.length;
      writing = findWord({ ...writing, selection: { start: caret, end: caret } }, true);
    }
  });
  const baselineMs = time(() => {
    let text = CAPTION;
    let word = '';
    for (const character of TYPED) {
      text += character;
      // Without a space, `lastIndexOf` gives -1 and the word starts at 0. For "in #spr" the start
      // is 3 and the word is "spr".
      const start = text.lastIndexOf(' ') + 1;
      word = text[start] === '@' || text[start] === '#' ? text.slice(start + 1) : '';
    }
    return word;
  });
  return { ms, baselineMs };
}

function parsing(): Measurement {
  const parser = new RichTextParser(true);
  const ms = time(() => parser.parseText(CAPTION));
  const baselineMs = time(() => CAPTION.split(/([@#][\w-]+|www\S+)/));
  return { ms, baselineMs };
}

export const benchmarks: Benchmark[] = [
  { name: `${TYPED.length} characters typed into a caption of ${LENGTH}`, run: typing },
  { name: `a caption of ${LENGTH} characters parsed for display`, run: parsing },
];
