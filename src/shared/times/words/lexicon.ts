// The time words of both languages as rules, so that a sentence may mix them.
import { oneOf, type Rule } from '../grammar/rule.ts';
import { ARABIC } from './arabic.ts';
import { ENGLISH } from './english.ts';
import { saidWords, type SaidWord } from './said-words.ts';
import type { Row, TimeWords } from './time-words.ts';

const LANGUAGES = [ENGLISH, ARABIC];

function listed(phrases: string): string[] {
  return phrases
    .split(',')
    .map((phrase) => phrase.trim())
    .filter(Boolean);
}

/** Reads the phrases of a table in either language: `meaning(({ weekday }) => weekday)`. */
export function meaning<Value>(table: (language: TimeWords) => readonly Row<Value>[]): Rule<Value> {
  const rows = LANGUAGES.flatMap(table);
  return oneOf(
    new Map(
      rows.flatMap(([phrases, value]) => listed(phrases).map((phrase): [string, Value] => [phrase, value])),
    ),
  );
}

/** Reads words that only join others: `word(({ at }) => at)`. */
export function word(list: (language: TimeWords) => string): Rule<true> {
  return oneOf(
    new Map(LANGUAGES.flatMap((language) => listed(list(language))).map((phrase) => [phrase, true])),
  );
}

function phrasesOf(language: TimeWords): string[] {
  return Object.values(language)
    .flatMap((entry: string | readonly Row<unknown>[]) =>
      typeof entry === 'string' ? [entry] : entry.map(([phrases]) => phrases),
    )
    .flatMap(listed);
}

const ARABIC_WORDS = new Set(phrasesOf(ARABIC).flatMap((phrase) => phrase.split(' ')));
const OPENINGS = new Set(LANGUAGES.flatMap(phrasesOf).map((phrase) => phrase.split(' ', 1)[0]));

/** Whether a time can begin with the word. Most words of a long text need no further look. */
export function mayOpenTime({ text }: SaidWord): boolean {
  return OPENINGS.has(text) || /^\d/.test(text);
}

/** The words of a text, with the Arabic ones that are written together taken apart, also before one of `others`. */
export function timeWords(text: string, others?: ReadonlySet<string>): SaidWord[] {
  return saidWords(
    text,
    (known) => known.length > 1 && (ARABIC_WORDS.has(known) || others?.has(known) === true),
  );
}
