// Whether a dictation still shows what the model clean-up exists to fix. Most do not, and skip the call.
import { hasArabic } from '../../../shared/language/arabic.ts';
import { either, wholeWords } from '../../../shared/text/phrases.ts';
import { countMatches, splitWords } from '../../../shared/text/strings.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';
import { holdsCorrection } from '../../language/text/tidy/corrections/cue.ts';
import { CLASS, hasClass } from '../../language/text/words/word-classes.ts';

const ALWAYS_CLEAN_WORDS = 60;
const RUN_ON_WORDS = 35;
const SHORT_LIMIT = { arabic: 3, other: 8 };
const UNENDED_WORDS = { arabic: 6, other: 9 };
const REPEATED_PHRASE_LENGTHS = [3, 4, 5, 6];
const REPEAT_REACH_WORDS = 6;

const PHRASE_FILLER = wholeWords(
  'you know|i mean|kind of|sort of|or something|or whatever|and stuff|and everything|you see|i guess',
);
const RESTART_WORDS = either('no wait|wait no|actually no|no no|scratch that|let me rephrase');
const RESTART = new RegExp(String.raw`\b${RESTART_WORDS}|—\s*\w|--`, 'i');
const LIST_CUE = new RegExp(
  wholeWords('(?:first|second|third)(?:ly)?|number (?:one|two|three)|bullet|point (?:one|two)'),
  'gi',
);

/** Words that people double on purpose. */
const KEPT_DOUBLES = wordSet('that had very so no bye ha');

const ARABIC_EDGE = String.raw`[\s،,.؟?!]`;
const ARABIC_END = `(?=${ARABIC_EDGE}|$)`;
const ARABIC_FILLER = new RegExp(
  `(?:^|${ARABIC_EDGE})${either('يعني|يعنى|يا عني|[اأإ]م{2,}|[اآ]ه{2,}|بقى يعني')}${ARABIC_END}`,
);
const ARABIC_RESTART = new RegExp(
  String.raw`(?:^|\s)${either('لا لا|لا استنى|لا استني|قصدي|اقصد|أقصد')}${ARABIC_END}`,
);
const ARABIC_LIST_WORDS = either('أولا|اولا|أول حاجة|اول حاجة|ثانيا|تانيا|تاني حاجة|ثالثا|تالتا|تالت حاجة');
const ARABIC_LIST_CUE = new RegExp(String.raw`(?:^|\s)${ARABIC_LIST_WORDS}${ARABIC_END}`, 'g');
const FINAL_MARK = /[\p{Sentence_Terminal}…]["'”’)\]]*$/u;

export interface CleanupNeed {
  needed: boolean;
  /** A short phrase for the log. */
  why: string;
}

export function endsWithMark(text: string): boolean {
  return FINAL_MARK.test(text.trimEnd());
}

function isMostlyArabic(words: readonly string[]): boolean {
  const arabic = words.filter(hasArabic).length;
  return arabic > 0 && arabic * 2 >= words.length;
}

/** A dictation of at most this many words is delivered without a clean-up call. */
export function shortDictationLimit(text: string): number {
  return isMostlyArabic(splitWords(text)) ? SHORT_LIMIT.arabic : SHORT_LIMIT.other;
}

function arabicSign(text: string, words: readonly string[]): string | null {
  if (!hasArabic(text)) return null;
  if (ARABIC_FILLER.test(text)) return 'an Arabic filler is left';
  if (ARABIC_RESTART.test(text)) return 'an Arabic restart';
  if (countMatches(text, ARABIC_LIST_CUE) >= 2) return 'a spoken list';
  const isUnended = isMostlyArabic(words) && words.length >= UNENDED_WORDS.arabic && !endsWithMark(text);
  return isUnended ? 'an Arabic sentence with no end' : null;
}

function fillerLike(text: string): string | null {
  const count = countMatches(text, /\blike\b/gi);
  return count >= 2 || /,\s*like\b/i.test(text) ? `"like" ×${count}` : null;
}

function doubledWords(forms: readonly string[]): string | null {
  for (const [at, form] of forms.entries()) {
    const previous = forms[at - 1];
    if (!form || !previous) continue;
    if (form === previous && !KEPT_DOUBLES.has(form)) return `"${form}" twice`;
    if (form === forms[at - 2] && previous === forms[at - 3]) return `"${previous} ${form}" twice`;
  }
  return null;
}

function repeatedPhrase(forms: readonly string[]): string | null {
  for (const length of REPEATED_PHRASE_LENGTHS) {
    const phrases = forms.slice(length - 1).map((_, start) => forms.slice(start, start + length).join(' '));
    const repeated = phrases.find((phrase, start) => {
      const soonAfter = phrases.slice(start + length, start + length + REPEAT_REACH_WORDS + 1);
      return phrase.trim() !== '' && soonAfter.includes(phrase);
    });
    if (repeated) return `"${repeated}" said twice`;
  }
  return null;
}

function runOn(text: string): string | null {
  const longest = Math.max(...text.split(/[.!?؟]+/).map((sentence) => splitWords(sentence).length));
  return longest >= RUN_ON_WORDS ? `a ${longest}-word sentence` : null;
}

/** "I need to. Talk to you about. The budget": some recognisers write a full stop at each breath. */
function stopsWithinSentence(text: string): boolean {
  return [...text.matchAll(/([a-z]+)\.\s+(?=\S)/gi)].some(
    ([, word = '']) =>
      hasClass(word, CLASS.DET | CLASS.PREP | CLASS.CONJ) && !hasClass(word, CLASS.PRON | CLASS.ADV),
  );
}

/** `lacksStop` says that the text goes where sentences end in a stop, and that this one does not. */
export function needsCleanup(dictation: string, lacksStop = false): CleanupNeed {
  const text = dictation.trim();
  const words = splitWords(text);
  if (words.length === 0) return { needed: false, why: 'empty' };
  if (words.length >= ALWAYS_CLEAN_WORDS) return { needed: true, why: `${words.length} words` };

  const forms = words.map((word) => word.toLowerCase().replace(/[^\p{L}\p{N}']/gu, ''));
  const why =
    (PHRASE_FILLER.test(text) ? 'a filler phrase is left' : null) ??
    arabicSign(text, words) ??
    fillerLike(text) ??
    doubledWords(forms) ??
    repeatedPhrase(forms) ??
    (RESTART.test(text) || holdsCorrection(text) ? 'a restart' : null) ??
    runOn(text) ??
    (countMatches(text, LIST_CUE) >= 2 ? 'a spoken list' : null) ??
    (lacksStop && words.length >= UNENDED_WORDS.other ? 'a sentence with no end' : null) ??
    (stopsWithinSentence(text) ? 'a full stop within a sentence' : null);
  return why ? { needed: true, why } : { needed: false, why: 'reads clean' };
}
