// Writes a word that was spelled aloud ("J-O-H-N", "S for Sam, A for apple", "kilo alpha tango") in place of its
// letters, and of the misheard word that it corrects.
import { closeUpMarks, trailingRun, trimEndOf } from '../../../../shared/text/spacing.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';
import { anyOf } from '../../../../shared/text/word-sets.ts';
import { isCommonWord } from '../words/common-words.ts';

export interface SpellingResult {
  text: string;
  /** The written words that are worth adding to the dictionary. */
  learned: string[];
  /** Each misheard word, with the spelling that corrected it. */
  lessons: { from: string; to: string }[];
}

interface SpellingStyle {
  pattern: RegExp;
  /** The letters that a run spells; empty when it turns out to be plain speech. */
  letters(run: string): string;
  /** Bare letters may also be the start of an e-mail address. */
  bare: boolean;
}

const LONGEST_ACRONYM = 4;
const MOST_LENGTH_DIFFERENCE = 3;
const LEAST_SHARED_LETTERS = 0.6;
/** No lead-in and misheard word together are longer than this. */
const LOOK_BACK = 120;

// The "s" of "it's" and the "I" of "I'm" are not spelled letters.
const START = String.raw`(?<![\p{L}\p{N}_]|\p{L}['’])`;
const END = String.raw`(?!\p{L}|['’]\p{L})`;
const LETTER = '[A-Za-z]';

/** "J.R.R. Tolkien", "in the U.S.A. It is" */
const INITIALS = String.raw`(?:${LETTER}\.){3,}\s+\p{Lu}`;
/**
 * Dots are either all followed by a space or none is, so "at 9 a.m. I left" spells nothing. The last one belongs to the
 * letters, unless a sentence follows.
 */
const HYPHENATED = new RegExp(
  String.raw`${START}(?!${INITIALS})(?:(?:${LETTER}(?:-\s*|\.)){2,}|(?:${LETTER}[-.]\s+){2,})${LETTER}${END}(?:\.(?!\p{L}|\s+[\p{Lu}\p{Lo}]))?`,
  'gu',
);
const SPACED = new RegExp(String.raw`${START}(?:${LETTER}\s+){3,}${LETTER}${END}(?![\p{N}_])`, 'gu');

const EXAMPLE = String.raw`(?!i\s+like\b)(${LETTER})\s+(?:for|as\s+in|like)\s+(\p{L})[\p{L}'’-]*`;
const BY_EXAMPLE = new RegExp(String.raw`${START}${EXAMPLE}(?:[,.]?\s+${EXAMPLE})+`, 'giu');

/** Every code word begins with its letter. */
const NATO = anyOf(`
  alpha, alfa, bravo, charlie, delta, echo, foxtrot, golf, hotel, india, juliet, juliett, kilo, lima, mike, november,
  oscar, papa, quebec, romeo, sierra, tango, uniform, victor, whiskey, whisky, xray, yankee, zulu`);
const NATO_RUN = new RegExp(String.raw`\b(?:${NATO}[,.\s]+){2,}${NATO}\b`, 'gi');

const LEAD_IN_WORDS = `that['’]?s|it['’]?s|${anyOf('which is, spelled, spelt, spelling it, spell it, i mean, as in, namely, or rather')}`;
const LEAD_IN = new RegExp(String.raw`(?:[,:]\s*)?\b(?:${LEAD_IN_WORDS})\s*(?:[,:]\s*)?$`, 'i');
const TELLS_LETTERS = /\bspel(?:led|t)[\s,:]*$/i;
const MAILBOX_NEXT = /^\s*(?:@|at\s+[a-z0-9-]+(?:\.|\s+dot\s+)[a-z])/i;

/** "I-I-I don't know" is a stutter. */
function bareLetters(run: string): string {
  const letters = run.replace(/[^a-z]/gi, '');
  return /^i+$/i.test(letters) ? '' : letters;
}

/** An example begins with its letter. In "plan A for Monday, B for Tuesday" they do not. */
function lettersFromExamples(run: string): string {
  const units = [...run.toLowerCase().matchAll(new RegExp(String.raw`\b${EXAMPLE}`, 'gu'))];
  const fitting = units.filter(([, letter, initial]) => letter === initial);
  return fitting.length * 2 >= units.length ? units.map(([, letter]) => letter).join('') : '';
}

function lettersFromNato(run: string): string {
  return run.match(/\b[a-z]/gi)?.join('') ?? '';
}

const STYLES: readonly SpellingStyle[] = [
  { pattern: HYPHENATED, letters: bareLetters, bare: true },
  { pattern: SPACED, letters: bareLetters, bare: true },
  { pattern: BY_EXAMPLE, letters: lettersFromExamples, bare: false },
  { pattern: NATO_RUN, letters: lettersFromNato, bare: false },
];

function looksLikeTheSameWord(word: string, letters: string): boolean {
  const heard = word.toLowerCase();
  if (heard === letters) return true;
  if (heard[0] !== letters[0] || Math.abs(heard.length - letters.length) > MOST_LENGTH_DIFFERENCE)
    return false;
  const shared = [...new Set(heard)].filter((letter) => letters.includes(letter));
  return shared.length >= Math.ceil(Math.min(heard.length, letters.length) * LEAST_SHARED_LETTERS);
}

function caseFor(letters: string, priorWord: string): string {
  if (!priorWord) return letters.length <= LONGEST_ACRONYM ? letters.toUpperCase() : upperFirst(letters);
  if (priorWord.length > 1 && priorWord === priorWord.toUpperCase()) return letters.toUpperCase();
  return /^\p{Lu}/u.test(priorWord) ? upperFirst(letters) : letters;
}

/** The text before a spelled run without its lead-in, and without the misheard word when that stands last. */
function takeIntroduction(
  before: string,
  letters: string,
  after: string,
): { kept: string; priorWord: string } {
  const leadIn = LEAD_IN.exec(before.slice(-LOOK_BACK))?.[0] ?? '';
  const introduced = before.slice(0, before.length - leadIn.length);
  // "My name is Jon. J-O-H-N.", but not "I like Sam. S-A-M is"
  const isSentence = after === '' || after.startsWith('.');
  const upToWord = trimEndOf(introduced, isSentence ? /[\s,.]/ : /[\s,]/);
  const word = trailingRun(upToWord, /[\p{L}'’-]/u).replace(/^['’-]+/, '');
  if (looksLikeTheSameWord(word, letters)) return { kept: upToWord.slice(0, -word.length), priorWord: word };
  return { kept: /^[,:]/.test(leadIn) ? `${introduced} ` : introduced, priorWord: '' };
}

function isInAnAddress(before: string, after: string): boolean {
  return /^[\w.-]{0,64}@/.test(after) || /@\S*$/.test(before.slice(-LOOK_BACK));
}

function writeRuns({ text, learned, lessons }: SpellingResult, style: SpellingStyle): SpellingResult {
  let output = '';
  let copied = 0;
  for (const { 0: run, index } of text.matchAll(style.pattern)) {
    const after = text.slice(index + run.length);
    const letters = style.letters(run).toLowerCase();
    if (!letters || (style.bare && isInAnAddress(text.slice(0, index), after))) continue;
    const { kept, priorWord } = takeIntroduction(output + text.slice(copied, index), letters, after);
    const word = style.bare && MAILBOX_NEXT.test(after) ? letters : caseFor(letters, priorWord);
    if (!isCommonWord(word)) learned.push(word);
    // "It's spelled H A N N A H" corrects no word, and tells its letters.
    if (!priorWord && TELLS_LETTERS.test(text.slice(0, index))) continue;
    if (priorWord && priorWord.toLowerCase() !== letters) lessons.push({ from: priorWord, to: word });
    output = kept + word;
    copied = index + run.length;
  }
  return { text: output + text.slice(copied), learned, lessons };
}

/** `asWritten` keeps the spacing of a text in which nothing was spelled. */
export function resolveSpelling(text: string, asWritten = false): SpellingResult {
  const resolved = STYLES.reduce(writeRuns, { text, learned: [], lessons: [] });
  if (asWritten && resolved.text === text) return resolved;
  return { ...resolved, text: closeUpMarks(resolved.text.replace(/\s{2,}/g, ' ')).trim() };
}
