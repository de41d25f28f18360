// Cuts the bursts of gibberish that a recogniser invents from noise.
import { NON_LATIN_LETTER } from '../../../../shared/language/scripts.ts';
import { closeUpMarks, trimLineEnds } from '../../../../shared/text/spacing.ts';
import { implausible, isEnglishWord } from '../words/spelling/unknown-words.ts';
import { isKnownVocab } from '../words/vocabulary.ts';
import { TERMS } from './terms.ts';
import {
  formOf,
  isSingleLetter,
  isStructured,
  runsOn,
  startsWithCapital,
  type RepairToken,
} from './tokens.ts';

/** Positions of the first and the last token cut. */
interface Burst {
  start: number;
  end: number;
}

interface Thresholds {
  minUnknown: number;
  minDensity: number;
}

const BURST: Thresholds = { minUnknown: 3, minDensity: 0.6 };
/** For the leftovers of a transcript that is known to hold noise. */
const STRICT: Thresholds = { minUnknown: 2, minDensity: 0.8 };
/** This many single letters in a row are initials, as in "the B B C", or a word being spelled. */
const SPELLED_LETTERS = 3;

function isBareLetter(token: RepairToken): boolean {
  return /^[b-hj-z]$/i.test(token.text);
}

function isSpelledOut(tokens: readonly RepairToken[], position: number): boolean {
  const near = tokens.slice(Math.max(0, position - SPELLED_LETTERS + 1), position + SPELLED_LETTERS);
  const letters = near.map((token) => (isSingleLetter(token) ? 'x' : ' ')).join('');
  return letters.includes('x'.repeat(SPELLED_LETTERS));
}

function unrecognised(token: RepairToken, known: ReadonlySet<string>): boolean {
  const form = formOf(token);
  if (isStructured(token) || NON_LATIN_LETTER.test(token.text) || known.has(form) || TERMS.has(form))
    return false;
  if (isBareLetter(token)) return true;
  if (form.length < 2 || /^\p{Lu}{2,3}$/u.test(token.text)) return false;
  return !isEnglishWord(form) && !isKnownVocab(token.text);
}

/** "Vrk", but not "apixaban": what can be said is a term, a name or another language. A single letter is named. */
function isNoise(token: RepairToken): boolean {
  return !isBareLetter(token) && (implausible(token.text) || !/[aeiouy]/i.test(token.text));
}

function isBurst(
  run: readonly RepairToken[],
  unknown: readonly RepairToken[],
  thresholds: Thresholds,
): boolean {
  if (unknown.length < thresholds.minUnknown || unknown.length / run.length < thresholds.minDensity)
    return false;
  // "In px, pt or cm": noise holds no list.
  if (!run.slice(0, -1).every(runsOn)) return false;
  // "Philip K. Wrigley", or a list of names. Noise is written small.
  return !unknown.every(startsWithCapital) && unknown.filter(isNoise).length * 2 > unknown.length;
}

function findBursts(
  tokens: readonly RepairToken[],
  known: ReadonlySet<string>,
  thresholds: Thresholds,
): Burst[] {
  const unknown = tokens.map(
    (token, at) => unrecognised(token, known) && !(isSingleLetter(token) && isSpelledOut(tokens, at)),
  );
  const bursts: Burst[] = [];
  for (let start = unknown.indexOf(true); start >= 0;) {
    // One recognised word inside a run belongs to it; two in a row end it.
    let end = start;
    while (unknown[end + 1] || unknown[end + 2]) end += unknown[end + 1] ? 1 : 2;
    const run = tokens.slice(start, end + 1);
    const strangers = run.filter((_, offset) => unknown[start + offset]);
    if (isBurst(run, strangers, thresholds)) bursts.push({ start, end });
    start = unknown.indexOf(true, end + 1);
  }
  return bursts;
}

function cutBursts(tokens: readonly RepairToken[], bursts: readonly Burst[]): RepairToken[] {
  const dropped = new Uint8Array(tokens.length);
  for (const { start, end } of bursts) dropped.fill(1, start, end + 1);
  const kept: RepairToken[] = [];
  for (const [at, token] of tokens.entries()) {
    const last = kept.at(-1);
    if (!dropped[at]) kept.push({ ...token });
    // The end of a sentence survives the cut.
    else if (last && /[.?!\n]/.test(token.after)) last.after = token.after;
  }
  return kept;
}

/** The tokens that are left, and the text of each burst. `known` holds the user's own words, normalised. */
export function removeBursts(
  tokens: RepairToken[],
  known: ReadonlySet<string>,
): { kept: RepairToken[]; cut: string[] } {
  let kept = tokens;
  const cut: string[] = [];
  for (const thresholds of [BURST, STRICT]) {
    const bursts = findBursts(kept, known, thresholds);
    if (bursts.length === 0) break;
    for (const { start, end } of bursts)
      cut.push(
        kept
          .slice(start, end + 1)
          .map(({ text }) => text)
          .join(' '),
      );
    kept = cutBursts(kept, bursts);
  }
  return { kept, cut };
}

/** Mends the spacing, the punctuation and the capitals that a cut left behind. */
export function closeSeams(text: string): string {
  const closed = closeUpMarks(text.replace(/[ \t]{2,}/g, ' '))
    .replace(/[,;:](?=[,.!?;:])/g, '')
    .replace(/([.?!])\1+/g, '$1')
    .replace(
      /(^\s*|[.?!]\s+)(\p{Ll})/gu,
      (_, before: string, letter: string) => before + letter.toUpperCase(),
    )
    .replace(/\n{3,}/g, '\n\n');
  return trimLineEnds(closed).trim();
}
