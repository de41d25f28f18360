// What kind of mistake a hand correction mended, without a word of either text.
import { sum } from '../../basics/numbers.ts';
import { oneOf } from '../../basics/records.ts';
import { lettersAndDigits } from '../../text/letters.ts';
import { collapseSpaces, splitWords as wordsOf } from '../../text/strings.ts';
import { appCategory } from './app-category.ts';
import { buildEvent, langOf, scriptsOf, type CommonFacts } from './common-facts.ts';
import { MAX_FIRED_RULES, type FiredRule } from './dictation-event.ts';
import { IMPROVE_ENUMS, type ImprovementEvent, type ValueOf } from './schema.ts';
import { coarse, publicId } from './values.ts';
import { wordDiff, type Hunk } from './word-diff.ts';

const MAX_CLASSES = 6;
const REWRITE_MIN_WORDS = 4;
const REWRITE_SHARE = 0.6;
const NUMBER_WORDS = new Set(
  wordsOf(`zero one two three four five six seven eight nine ten eleven twelve twenty thirty forty fifty
    hundred thousand million first second third percent`),
);
/** Heard letter, then meant letter: Arabic has no "p" and no "v". */
const ACCENT_SWAPS = ['bp', 'fv'];

type CorrectionClass = ValueOf<'corrClass'>;
type TermClass = ValueOf<'termClass'>;

export type LibraryLookup = (text: string) => { term: string; tier?: string } | undefined;

export interface CorrectionFacts {
  before?: string;
  after?: string;
  surface?: string | null;
  language?: string | null;
  process?: string | null;
  fired?: readonly FiredRule[];
  libraryTerm?: LibraryLookup;
}

interface Findings {
  classes: CorrectionClass[];
  term: TermClass;
  lib: boolean;
  termId?: string;
}

export interface CorrectionSignature extends Findings {
  reverted: string[];
  kept: string[];
  size: number;
}

function differsOnlyByAccent(heard: string, meant: string): boolean {
  if (heard === meant || heard.length !== meant.length) return false;
  return heard
    .split('')
    .every((letter, at) => letter === meant[at] || ACCENT_SWAPS.includes(letter + meant.charAt(at)));
}

function termClassOf(corrected: string, heard: string, isLibraryTerm: boolean, tier?: string): TermClass {
  const shape = corrected.replace(/[^\p{L}\p{N}.+#&-]+/gu, '');
  if (differsOnlyByAccent(lettersAndDigits(heard), lettersAndDigits(shape))) return 'accent_bp';
  if (/\p{N}/u.test(shape)) return 'number';
  if (/^[A-Z]{2,6}s?$/.test(shape)) return 'abbreviation';
  if (isLibraryTerm) return tier === 'core' || tier === 'tools' ? 'technical' : 'brand';
  if (/[a-z][A-Z]|[.+#]/.test(shape)) return 'technical';
  return /^\p{Lu}/u.test(shape) ? 'name' : 'other';
}

function isNumberish(words: string[]): boolean {
  return words.every((word) => /\p{N}/u.test(word) || NUMBER_WORDS.has(lettersAndDigits(word)));
}

function scriptClasses(before: string, after: string): CorrectionClass[] {
  const was = scriptsOf(before);
  const now = scriptsOf(after);
  if (was.arabic && was.latin && !(now.arabic && now.latin)) return ['language_mix'];
  const bothHaveLetters = was.arabic + was.latin > 0 && now.arabic + now.latin > 0;
  return bothHaveLetters && was.arabic > was.latin !== now.arabic > now.latin ? ['script_wrong'] : [];
}

/** The classes of a correction that left the letters as they were; none when it did not. */
function surfaceClasses(before: string, after: string): CorrectionClass[] {
  const isSameAs = (form: (text: string) => string) =>
    form(before).toLowerCase() === form(after).toLowerCase();
  const unpunctuated = (text: string) => collapseSpaces(text.replace(/[^\p{L}\p{N}\s]/gu, ''));
  if (isSameAs((text) => text)) return ['casing'];
  if (isSameAs(unpunctuated))
    return unpunctuated(before) === unpunctuated(after) ? ['punctuation'] : ['punctuation', 'casing'];
  return isSameAs((text) => text.replace(/\s+/g, '')) ? ['spacing'] : [];
}

function addMisheard(found: Findings, { from, to }: Hunk, libraryTerm: LibraryLookup | undefined): void {
  const corrected = to.join(' ');
  const entry = libraryTerm?.(corrected);
  const termClass = termClassOf(corrected, from.join(' '), Boolean(entry), entry?.tier);
  if (entry) {
    found.lib = true;
    found.termId ??= publicId('term', entry.term);
  }
  found.classes.push(termClass === 'other' ? 'misheard_word' : 'misheard_term');
  if (found.term === 'none' || found.term === 'other') found.term = termClass;
}

function addHunk(found: Findings, hunk: Hunk, libraryTerm: LibraryLookup | undefined): void {
  if (hunk.from.length === 0) found.classes.push('missing_words');
  else if (hunk.to.length === 0) found.classes.push('extra_words');
  else if (isNumberish(hunk.from) || isNumberish(hunk.to)) found.classes.push('number_format');
  else addMisheard(found, hunk, libraryTerm);
}

/** Which of the library's rules the user undid, and which they let stand. */
function judgeRules(fired: readonly FiredRule[], before: string, after: string) {
  const holds = (text: string, { term }: FiredRule) =>
    term !== '' && text.toLowerCase().includes(term.toLowerCase());
  const written = fired.filter((rule) => holds(before, rule));
  const idsOf = (rules: FiredRule[]) => rules.slice(0, MAX_FIRED_RULES).map(({ id }) => id);
  return {
    reverted: idsOf(written.filter((rule) => !holds(after, rule))),
    kept: idsOf(written.filter((rule) => holds(after, rule))),
  };
}

export function correctionSignature({
  before = '',
  after = '',
  fired = [],
  libraryTerm,
}: CorrectionFacts): CorrectionSignature | null {
  if (before === after) return null;
  const wordsBefore = wordsOf(before);
  const wordsAfter = wordsOf(after);
  const hunks = wordDiff(wordsBefore, wordsAfter);
  const changed = sum(hunks.map(({ from, to }) => Math.max(from.length, to.length)));
  const isRewrite =
    wordsBefore.length >= REWRITE_MIN_WORDS &&
    changed / Math.max(wordsBefore.length, wordsAfter.length) > REWRITE_SHARE;

  const found: Findings = { classes: scriptClasses(before, after), term: 'none', lib: false };
  const onSurface = surfaceClasses(before, after);
  if (onSurface.length > 0) found.classes.push(...onSurface);
  else if (isRewrite) found.classes.push('rewrite');
  else for (const hunk of hunks) addHunk(found, hunk, libraryTerm);
  if (found.classes.length === 0) found.classes.push('rewrite');

  return {
    ...found,
    classes: [...new Set(found.classes)].slice(0, MAX_CLASSES),
    ...judgeRules(fired, before, after),
    size: coarse(changed),
  };
}

export function correctionEvent(facts: CorrectionFacts, common: CommonFacts): ImprovementEvent | null {
  const signature = correctionSignature(facts);
  if (!signature) return null;
  return buildEvent('corr', common, {
    lang: langOf(facts.language, facts.before),
    surface: oneOf(facts.surface, IMPROVE_ENUMS.surface, 'unknown'),
    appCat: appCategory(facts.process),
    ...signature,
  });
}
