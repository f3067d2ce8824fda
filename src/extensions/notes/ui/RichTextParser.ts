export interface TextSegment {
  text: string;
  type: 'text' | 'link';
}

const WWW = String.raw`[wW]{3}\.`;
const START = `(?:https?://(?:${WWW}|(?![wW]{3}))|${WWW})`;
/** Hyphens only between letters or digits. */
const LABEL = '(?:[a-zA-Z0-9][a-zA-Z0-9-]+[a-zA-Z0-9]|[a-zA-Z0-9]+)';
/** A link runs up to the next white space, trailing punctuation included. */
const LINK = new RegExp(String.raw`${START}${LABEL}\.\S{2,}`, 'g');

/** Finds the URLs in a note's text. */
export const RichTextParser = {
  /** Every link is preceded by a text segment, even an empty one. */
  parseText(text: string): TextSegment[] {
    const segments: TextSegment[] = [];
    let end = 0;
    for (const { 0: link, index } of text.matchAll(LINK)) {
      segments.push({ text: text.slice(end, index), type: 'text' }, { text: link, type: 'link' });
      end = index + link.length;
    }
    if (end < text.length) segments.push({ text: text.slice(end), type: 'text' });
    return segments;
  },

  /** Does not parse the URL: it is user input and may be invalid. */
  forceHttps: (url: string): string => `https://${url.replace(/^https?:\/\//i, '')}`,
};
