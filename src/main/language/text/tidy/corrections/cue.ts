// The words by which a speaker corrects what was just said: "no", "sorry", "I mean", «قصدي».
import { anySpelling, hasArabic } from '../../../../../shared/language/arabic.ts';
import { anyOf, WORD_END, WORD_START, wordSet } from '../../../../../shared/text/word-sets.ts';
import { oneOf } from '../../../../../shared/times/grammar/rule.ts';
import { timeWords } from '../../../../../shared/times/words/lexicon.ts';
import type { SaidWord } from '../../../../../shared/times/words/said-words.ts';
import { SUBJECT_PRONOUNS } from '../../words/word-classes.ts';

/** How far back the sentence is read for what makes it no correction. */
const CONTEXT_WORDS = 25;

/** "Wait" and "make it" correct only beside another: "bake it for five minutes, wait ten". */
type Strength = 'beside' | 'weak' | 'sorry' | 'strong';
const CUE_PHRASES: Readonly<Record<Strength, string>> = {
  beside: 'wait, make it, استني, خليها',
  // These may also say something of their own, and those of the next row ask for pardon.
  weak: 'no, nope, actually, لا, لاء, لا بل, معلش',
  sorry: 'sorry, اسف, اسفه, عفوا, عذرا',
  strong:
    'لا سوري, i mean, i meant, scratch that, rather, or rather, make that, قصدي, اقصد, بالاصح, او بالاصح, بالاحري, او بالاحري',
};
const STRENGTHS = ['beside', 'weak', 'sorry', 'strong'] as const;
/** Each word of them. */
export const CORRECTING_WORDS = wordSet(Object.values(CUE_PHRASES).join(' ').replaceAll(',', ''));
const MAY_HOLD_CUE = new RegExp(
  WORD_START + anySpelling(anyOf(Object.values(CUE_PHRASES).join(', '))) + WORD_END,
  'iu',
);
const CUES = oneOf(
  new Map(
    STRENGTHS.flatMap((strength) => CUE_PHRASES[strength].split(', ').map((cue) => [cue, strength] as const)),
  ),
);

/** "No, wait, sorry, I mean" */
const MOST_CUES = 4;

const PAUSE = /^%?(?:[,،;؛–—-]|\.{2,}|…)+$/;
export const SENTENCE_END = /[.!?؟…:]/;

/** "He said Monday, no, Tuesday" tells what somebody else said. */
const REPORTS = wordSet(`
  said says saying told tells asked asks wrote writes replied answered quote رد كتب كتبت سال`);
/** "She asks for two towels, no, three" names what she wants, and repeats no words of hers. */
const NAMES_A_THING = /^(?:for|about|عن)$/;
/** "قالي", "بتقولهم", "قلتلك" */
const ARABIC_REPORT = /^(?:قال|قو?لت|ب?[يت]قول)\p{L}{0,4}$/u;
const NEGATIONS = wordSet(`not never cannot neither nor مش مو ما لا لم لن ليس ليست بلاش`);
/** "Don't forget", "why don't we" */
const NEGATES_NOTHING = /^(?:forget|we|you|تنس)/;

export interface Cue {
  /** The index of its first word, and of the one after its last. */
  from: number;
  to: number;
  strength: Strength;
  /** It is "no" alone, with no mark after it. */
  isBareNo: boolean;
}

/** Most texts need no further look. */
export function mayHoldCue(text: string): boolean {
  return MAY_HOLD_CUE.test(text);
}

/** "No wait", "no, sorry" and "لا لا" can only correct. */
function strengthOf(said: readonly Strength[]): Strength {
  const strongest = STRENGTHS.findLast((strength) => said.includes(strength)) ?? 'beside';
  return said.length > 1 && strongest !== 'beside' ? 'strong' : strongest;
}

/** The words of correction that begin at a word. */
export function cueAt(words: readonly SaidWord[], from: number): Cue | null {
  const strengths: Strength[] = [];
  let to = from;
  for (let read = CUES(words, to); read && strengths.length < MOST_CUES; read = CUES(words, to)) {
    strengths.push(read.value);
    to = read.next;
  }
  const next = words[to];
  if (strengths.length === 0 || !next || SENTENCE_END.test(next.marks.replace(/\.{2,}|…/g, ''))) return null;
  const strength = strengthOf(strengths);
  if (strength === 'beside') return null;
  const marks = words[from]?.marks ?? '';
  // "On Tuesday. Actually, make that Wednesday."
  const isPaused = PAUSE.test(marks) || (marks === '.' && strength === 'strong');
  const isBareNo = strengths.length === 1 && strength === 'weak' && next.marks === '';
  // "الساعة خمسة لا ستة": the recogniser often leaves out Arabic commas.
  const isArabic = hasArabic(words[from]?.text ?? '');
  const needsNoPause = strength === 'strong' || (isArabic && (isBareNo || strength === 'sorry'));
  return isPaused || (needsNoPause && !marks) ? { from, to, strength, isBareNo } : null;
}

/** What was said before in the same sentence, the nearest word first. */
function* sentenceBefore(words: readonly SaidWord[], at: number): Generator<SaidWord> {
  for (let before = at - 1; before >= Math.max(0, at - CONTEXT_WORDS); before--) {
    const said = words[before];
    if (!said) return;
    yield said;
    // "The witness said: Monday, no, Tuesday" reports too.
    if (SENTENCE_END.test(said.marks.replace(':', ''))) return;
  }
}

/** Whether the speaker means the sentence so far, and neither denies it nor tells what somebody else said. */
export function isOwnCorrection(words: readonly SaidWord[], { from, strength }: Cue): boolean {
  let next = '';
  let isClause = true;
  for (const { text, marks } of sentenceBefore(words, from)) {
    if ((REPORTS.has(text) && !NAMES_A_THING.test(next)) || ARABIC_REPORT.test(text)) return false;
    const negates = NEGATIONS.has(text) || text.endsWith("n't");
    if (strength !== 'strong' && isClause && negates && !NEGATES_NOTHING.test(next)) return false;
    if (marks) isClause = false;
    next = text;
  }
  return true;
}

/**
 * Whether the speaker takes something back, however hard it is to tell what: "the blue folder, no, sorry, the red binder".
 * "Hi Sara, no, sorry, we're closed" goes on with a clause of its own.
 */
export function holdsCorrection(text: string): boolean {
  if (!mayHoldCue(text)) return false;
  const words = timeWords(text);
  return words.some(({ marks }, at) => {
    const cue = at > 0 && marks ? cueAt(words, at) : null;
    const next = cue && words[cue.to];
    if (cue?.strength !== 'strong' || !next?.marks) return false;
    return !SUBJECT_PRONOUNS.has(next.text.replace(/['’].*/, '')) && isOwnCorrection(words, cue);
  });
}
