export interface RichTextToken {
  type: 'mention' | 'hashtag' | 'link' | 'text';
  text: string;
}

const HOST = '[a-z0-9][a-z0-9-]+[a-z0-9]';
const SHORT_HOST = '[a-z0-9]+';
const PROTOCOL = String.raw`https?:\/\/(?:www\.|(?!www))`;
const REST = String.raw`\.\S{2,}`;

const LINK = [
  `${PROTOCOL}${HOST}${REST}`,
  String.raw`www\.${HOST}${REST}`,
  `${PROTOCOL}${SHORT_HOST}${REST}`,
  String.raw`www\.${SHORT_HOST}${REST}`,
].join('|');

type Level = readonly [type: RichTextToken['type'], pattern: RegExp];

const WORDS: Level[] = [
  ['mention', /@[a-z0-9_-]+/gi],
  ['hashtag', /#[a-z0-9_-]+/gi],
];
const WORDS_AND_LINKS: Level[] = [...WORDS, ['link', new RegExp(LINK, 'gi')]];

/** Tokenizes a string into mentions, hashtags, links and plain text. */
export class RichTextParser {
  private readonly levels: Level[];

  constructor(parseLinks: boolean) {
    this.levels = parseLinks ? WORDS_AND_LINKS : WORDS;
  }

  parseText(text: string): RichTextToken[] {
    const tokens: RichTextToken[] = [];
    this.parse(text, 0, tokens);
    return tokens;
  }

  /** Text between matches of one kind is searched for the next kind. */
  private parse(text: string, depth: number, tokens: RichTextToken[]): void {
    const level = this.levels[depth];
    if (!level) {
      tokens.push({ type: 'text', text });
      return;
    }
    const [type, pattern] = level;
    let end = 0;
    for (const match of text.matchAll(pattern)) {
      this.parse(text.slice(end, match.index), depth + 1, tokens);
      tokens.push({ type, text: match[0] });
      end = match.index + match[0].length;
    }
    if (end < text.length) this.parse(text.slice(end), depth + 1, tokens);
  }
}
