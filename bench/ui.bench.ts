import { createCompletionState, findWord } from '../src/ui/richText/completion';
import { RichTextParser } from '../src/ui/richText/RichTextParser';
import { type Cost, type Figure, time } from './Figure';

const LENGTH = 2000;
const CAPTION = 'Light in the #courtyard, with @gardener and @walker at www.example.org '
  .repeat(LENGTH)
  .slice(0, LENGTH);
const TYPED = ' and again with @someone_else, see #spring'.repeat(20);

/** Each keystroke changes the text and moves the caret; both trigger a lookup of the word at the caret. */
function typing(): Cost {
  const ms = time(() => {
    let writing = createCompletionState(CAPTION);
    for (const letter of TYPED) {
      writing = findWord({ ...writing, text: writing.text + letter }, true);
      const caret = writing.text.length;
      writing = findWord({ ...writing, selection: { start: caret, end: caret } }, true);
    }
  });
  const floorMs = time(() => {
    let text = CAPTION;
    let word = '';
    for (const letter of TYPED) {
      text += letter;
      const start = text.lastIndexOf(' ') + 1;
      word = text[start] === '@' || text[start] === '#' ? text.slice(start + 1) : '';
    }
    return word;
  });
  return { ms, floorMs };
}

function parsing(): Cost {
  const parser = new RichTextParser(true);
  const ms = time(() => parser.parseText(CAPTION));
  const floorMs = time(() => CAPTION.split(/([@#][\w-]+|www\S+)/));
  return { ms, floorMs };
}

export const figures: Figure[] = [
  { name: `${TYPED.length} letters typed into a caption of ${LENGTH}`, run: typing },
  { name: `a caption of ${LENGTH} letters split for showing`, run: parsing },
];
