// Turns spoken keys ("press enter", "new line", "question mark") into their characters.
import { CLOSING_MARK, trailingRun, trimBothOf, trimEndOf } from '../../../../shared/text/spacing.ts';
import { anyPhrase } from '../../../../shared/text/word-sets.ts';
import { JOIN_LEFT, JOIN_RIGHT, joinSpokenMarks } from './joins.ts';
import {
  endsTheSentence,
  isALine,
  isAThing,
  opensTheSentence,
  PRESS_VERBS,
  type SaidKey,
  spaceIsAWord,
  tellsOfAKey,
} from './key-words.ts';

/** Phrases that mean a key wherever they are said. */
const ALWAYS_KEYS: Readonly<Record<string, string>> = {
  'new line': '\n',
  newline: '\n',
  'line break': '\n',
  'new paragraph': '\n\n',
  'full stop': '.',
  'semi colon': ';',
  'question mark': '?',
  'exclamation mark': '!',
  'exclamation point': '!',
  'open paren': '(',
  'open parenthesis': '(',
  'close paren': ')',
  'close parenthesis': ')',
  'open bracket': '[',
  'close bracket': ']',
  'open brace': '{',
  'close brace': '}',
  'quotation mark': '"',
  'at sign': '@',
  'hash sign': '#',
  'percent sign': '%',
  'dollar sign': '$',
  'plus sign': '+',
  'equals sign': '=',
  'dot dot dot': '…',
};

/** Ordinary words too: a key only after a press verb, at the edge of a line, or in a verbatim dictation. */
const EDGE_KEYS: Readonly<Record<string, string>> = {
  enter: '\n',
  return: '\n',
  tab: '\t',
  dot: '.',
  period: '.',
  comma: ',',
  colon: ':',
  semicolon: ';',
  dash: '-',
  hyphen: '-',
  underscore: '_',
  slash: '/',
  'forward slash': '/',
  backslash: '\\',
  quote: '"',
  apostrophe: "'",
  ampersand: '&',
  asterisk: '*',
  hashtag: '#',
  ellipsis: '…',
};

const SPACE_KEYS = { space: ' ', 'space bar': ' ', spacebar: ' ' };

const WORD_CHARACTER = /[\p{L}\p{N}'’]/u;
const NOT_WORD_CHARACTER = /[^\p{L}\p{N}'’]/u;
const START = String.raw`(?<![\p{L}\p{N}_'’-])`;
const END = String.raw`(?![\p{L}\p{N}_'’-])[.,!?]*`;
/** Anchored to its first character, so that a long run is not rescanned. */
const SPACE_OR_COMMAS = String.raw`(?<![\s,])[\s,]+`;
const SPOKEN_SPACE = new RegExp(String.raw`(?:${SPACE_OR_COMMAS})?${START}space(?:\s*bar)?${END}\s*`, 'giu');
const BLANKS_BEFORE_MARK = new RegExp(String.raw`(?<![ \t])[ \t]+(?=${CLOSING_MARK}|…)`, 'gu');

function withJoins(characters: string): string {
  if (/^[.,;:?!…)\]}]$/.test(characters)) return JOIN_LEFT + characters;
  return /^[([{#$@]$/.test(characters) ? characters + JOIN_RIGHT : characters;
}

function describeKey([name, characters]: [string, string]) {
  const words = anyPhrase([name], String.raw`[\s-]+`);
  const spoken = START + words + END;
  const pattern = (source: string) => new RegExp(source, 'giu');
  return {
    name,
    characters: withJoins(characters),
    mentioned: new RegExp(words, 'i'),
    anywhere: pattern(spoken),
    pressed: pattern(String.raw`\b${anyPhrase(PRESS_VERBS)}\s+(?:the\s+)?${START}${words}(?:\s+key)?${END}`),
    atTextEnd: pattern(String.raw`${SPACE_OR_COMMAS}${spoken}\s*$`),
    atLineStart: pattern(String.raw`(?<![^\n\t]) *${spoken}`),
    atLineEnd: pattern(String.raw`${spoken}(?= *[\n\t])`),
    withSpaceBefore: pattern(String.raw`(?:(?<!\s)\s+)?${spoken}`),
  };
}

type Key = ReturnType<typeof describeKey>;

const KEYS = Object.entries({ ...ALWAYS_KEYS, ...EDGE_KEYS, ...SPACE_KEYS })
  .toSorted(([first], [second]) => second.length - first.length)
  .map(describeKey);

const SENTENCE_END = /[\p{L}\p{N}][.!?](?:\s|$)/gu;

function writeSpokenSpaces(text: string, applied: string[]): string {
  const lastSentenceEnd = [...text.matchAll(SENTENCE_END)].at(-1)?.index ?? -1;
  return text.replace(SPOKEN_SPACE, (spoken, offset: number) => {
    const before = trailingRun(
      trimEndOf(text.slice(0, offset), NOT_WORD_CHARACTER),
      WORD_CHARACTER,
    ).toLowerCase();
    const after = /[\p{L}\p{N}'’]+/u.exec(text.slice(offset + spoken.length))?.[0].toLowerCase() ?? '';
    // A space before the first word would be trimmed away, so "Space travel" can only mean the word. And a sentence
    // that the recogniser ended is prose, which has its spaces: "on the International Space Station."
    const opensText = before === '' && after !== '';
    const isInProse = offset <= lastSentenceEnd;
    if (opensText || isInProse || PRESS_VERBS.has(before) || spaceIsAWord(before, after)) return spoken;
    applied.push('space');
    return ' ';
  });
}

function tighten(text: string): string {
  return joinSpokenMarks(text)
    .replace(BLANKS_BEFORE_MARK, '')
    .replace(/ {2,}/g, ' ')
    .replace(/ ?([\n\t]) ?/g, '$1');
}

/** `applied` lists the names of the keys, once for each time one was said. */
export function applyVoiceKeys(
  text: string,
  enabled: boolean,
  verbatim = false,
): { text: string; applied: string[] } {
  const applied: string[] = [];
  if (!enabled || !text) return { text, applied };
  let result = writeSpokenSpaces(text, applied);
  const press = ({ name, characters }: Key, pattern: RegExp, isAWord?: (key: SaidKey) => boolean) => {
    result = result.replace(pattern, (spoken, start: number, whole: string) => {
      if (isAWord?.({ name, text: whole, start, end: start + spoken.length })) return spoken;
      applied.push(characters === ' ' ? 'space' : name);
      return characters;
    });
  };

  const keys = KEYS.filter((key) => key.mentioned.test(result));
  for (const key of keys) press(key, key.pressed, verbatim ? undefined : tellsOfAKey);
  for (const key of keys.filter(({ name }) => name in ALWAYS_KEYS))
    press(key, key.anywhere, key.characters.includes('\n') ? isALine : isAThing);
  result = tighten(result);
  for (const key of keys.filter(({ name }) => name in EDGE_KEYS)) {
    press(key, key.atTextEnd, endsTheSentence);
    press(key, key.atLineStart, opensTheSentence);
    press(key, key.atLineEnd, endsTheSentence);
    if (verbatim) press(key, key.withSpaceBefore);
  }
  result = tighten(result);

  // A key said on its own is the whole dictation.
  if (applied.length > 0 && !result.trim()) return { text: /[\n\t]/.test(result) ? result : ' ', applied };
  return { text: trimBothOf(result, /[ \t]/), applied };
}

/** Whether the dictation ended with a spoken Enter. */
export function endsWithSubmit(text: string): boolean {
  return text.endsWith('\n');
}
