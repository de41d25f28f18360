// Turns spoken keys ("press enter", "new line", "question mark") into their characters.
import {
  CLOSING_MARK,
  trailingRun,
  trimBothOf,
  trimEndOf,
  wordAfter,
  wordBefore,
} from '../../../../shared/text/spacing.ts';
import { anyPhrase, wordSet } from '../../../../shared/text/word-sets.ts';
import { JOIN_LEFT, JOIN_RIGHT, joinSpokenMarks } from './joins.ts';
import { CLASS, hasClass } from '../words/word-classes.ts';
import { endsNounPhrase, isNamedThing, isUsedAsNoun, tellsWhere } from './noun-use.ts';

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

const PRESS_VERBS = wordSet('press hit tap strike');
const NOUN_BEFORE_SPACE = wordSet(`
  the a an this that these those my your his her its our their no any more less enough some much little extra spare
  free plenty lots lot additional limited in into of through from with without about outside disk storage office
  parking white blank negative head work living wall shelf floor name`);
const NOUN_AFTER_SPACE = wordSet(`
  is was are were will would can could should has have had seems looks feels means matters between for in on at to
  under above around beside behind left available here there and or but`);
const BEFORE_A_VERB = wordSet('i we they he she to may might must will would should could never and or');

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

function describeKey([phrase, characters]: [string, string]) {
  const words = anyPhrase([phrase], String.raw`[\s-]+`);
  const spoken = START + words + END;
  const pattern = (source: string) => new RegExp(source, 'giu');
  return {
    phrase,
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

/** Whether "space" is meant as a noun, given the words around it in lower case. */
function spaceIsAWord(before: string, after: string): boolean {
  return NOUN_BEFORE_SPACE.has(before) || NOUN_AFTER_SPACE.has(after);
}

/** Whether the key's name between `start` and `end` is a word of the sentence after all. */
type WordTest = (text: string, start: number, end: number) => boolean;

/** "Ask for a quote", "await your return". */
const isAThing: WordTest = (text, start, end) => isNamedThing(text, start, text.slice(start, end));

/** "Press enter to continue", "hit return after each line". */
const tellsOfAKey: WordTest = (text, start, end) =>
  !/[.,!?]$/.test(text.slice(start, end)) && tellsWhere(text, end);

/** Words that often end a sentence, and the stop with which the recogniser ended it. */
const ORDINARY_LAST_WORD = /^(?:return|tab|dot|quote)\.$/i;

/** "When will you return?", "You may enter." A comma sets the key apart: "How are you, enter?" */
const endsTheSentence: WordTest = (text, start, end) => {
  if (isAThing(text, start, end)) return true;
  const ending = text.slice(start, end).trim();
  if (ORDINARY_LAST_WORD.test(ending) && endsNounPhrase(text, start)) return true;
  if (!/^(?:enter|return)/i.test(ending)) return false;
  return /^return\?/i.test(ending) || BEFORE_A_VERB.has(wordBefore(text, start));
};

/** "Return this to Sam", "Enter your name", "Colon cancer": nobody begins a line with such a key and goes on at once. */
const opensTheSentence: WordTest = (text, start, end) => {
  const name = text.slice(start, end);
  const next = wordAfter(text, end);
  if (/(?:enter|return|period|comma|colon|dot)$/i.test(name)) return next !== '';
  // "Slash the budget", and "Dash is a good dog". But "dash the milk" is an item of a list.
  return hasClass(next, /(?:slash|underscore)$/i.test(name) ? CLASS.DET | CLASS.AUX : CLASS.AUX);
};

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

/** `applied` lists the key phrases, once for each time one was said. */
export function applyVoiceKeys(
  text: string,
  enabled: boolean,
  verbatim = false,
): { text: string; applied: string[] } {
  const applied: string[] = [];
  if (!enabled || !text) return { text, applied };
  let result = writeSpokenSpaces(text, applied);
  const press = (key: Key, pattern: RegExp, isAWord?: WordTest) => {
    result = result.replace(pattern, (spoken, offset: number, whole: string) => {
      if (isAWord?.(whole, offset, offset + spoken.length)) return spoken;
      applied.push(key.characters === ' ' ? 'space' : key.phrase);
      return key.characters;
    });
  };

  const keys = KEYS.filter((key) => key.mentioned.test(result));
  for (const key of keys) press(key, key.pressed, verbatim ? undefined : tellsOfAKey);
  for (const key of keys.filter(({ phrase }) => phrase in ALWAYS_KEYS)) {
    press(key, key.anywhere, key.characters.includes('\n') ? isUsedAsNoun : isAThing);
  }
  result = tighten(result);
  for (const key of keys.filter(({ phrase }) => phrase in EDGE_KEYS)) {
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
