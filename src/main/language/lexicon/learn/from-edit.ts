// Learning from the user's corrections, which act at once: a pinned entry and a confirmed rule.
import type { LexiconRule, LexiconState } from '../../../../shared/data/lexicon.ts';
import { escapeRegExp, splitWords } from '../../../../shared/text/strings.ts';
import { isCommonWord, isOrdinaryPhrase } from '../../text/words/common-words.ts';
import { COMMON_WORDS } from '../../text/words/lists/common.ts';
import { normalizePhrase, normalizeToken } from '../../text/words/normalize.ts';
import { boundedDistance, soundKey } from '../../text/words/phonetics.ts';
import { allowVariant, CORRECTED_BY_USER, findEntry, upsertEntry } from '../records/entries.ts';
import { editLessonIsSafe, looksLikeTranscriptionDebris } from '../records/evidence.ts';
import { DEFAULT_OPTIONS, type LexiconOptions } from '../records/options.ts';
import { recordRule } from '../records/rules.ts';
import { nowIso } from '../records/stamps.ts';

/** A longer change is a rewrite, not a correction. */
const MAX_LESSON_WORDS = 4;
const MIN_SPELLED_CHARS = 3;

const FIRST_TO_LAST_LETTER = /[\p{L}\p{N}](?:.*[\p{L}\p{N}])?/u;

interface EditLesson {
  from: string;
  to: string;
}

export interface EditOutcome {
  rules: LexiconRule[];
  /** Every accepted one. Another case or another mark alone needs no rule. */
  lessons: (EditLesson & { entryId: string })[];
}

function sharedLead(first: readonly string[], second: readonly string[]): number {
  const differs = first.findIndex((word, at) => word !== second[at]);
  return differs === -1 ? first.length : differs;
}

/** The words of each text between their common beginning and their common end. */
function changedMiddles(before: string[], after: string[]): [string[], string[]] {
  const lead = sharedLead(before, after);
  const tail = sharedLead(before.slice(lead).toReversed(), after.slice(lead).toReversed());
  return [before.slice(lead, before.length - tail), after.slice(lead, after.length - tail)];
}

function diffLessons(before: string, after: string): EditLesson[] {
  const [heard, meant] = changedMiddles(splitWords(before), splitWords(after));
  if ([heard, meant].some(({ length }) => length === 0 || length > MAX_LESSON_WORDS)) return [];
  if (heard.length !== meant.length) return [{ from: heard.join(' '), to: meant.join(' ') }];
  return heard.map((from, at) => ({ from, to: meant[at] ?? from })).filter(({ from, to }) => from !== to);
}

function withoutOuterMarks(text: string): string {
  return FIRST_TO_LAST_LETTER.exec(text)?.[0] ?? '';
}

/** "there" for "their" depends on the sentence. "Mark" for "Marc" does not. */
function isWorthLearning({ from, to }: EditLesson): boolean {
  if (!from || !to || normalizePhrase(from) === normalizePhrase(to)) return false;
  const bothNames = [from, to].every((side) => /^\p{Lu}/u.test(side));
  return (bothNames || !(isCommonWord(from) && isCommonWord(to))) && editLessonIsSafe(from, to);
}

function lessonsOf(before: string, after: string): EditLesson[] {
  return diffLessons(before, after)
    .map(({ from, to }) => ({ from: withoutOuterMarks(from), to: withoutOuterMarks(to) }))
    .filter(isWorthLearning);
}

/** "nadia" that became "Nadia", where no sentence begins that would want the capital. */
function capitalisedNames(before: string, after: string): EditLesson[] {
  const [heard, meant] = [before, after].map((text) => text.trim().split(/(?<=\s)(?=\S)/)) as [
    string[],
    string[],
  ];
  if (heard.length !== meant.length) return [];
  return meant.flatMap((word, at) => {
    const lesson = { from: withoutOuterMarks(heard[at] ?? ''), to: withoutOuterMarks(word) };
    const beginsSentence = at === 0 || /[.!?:]["'”’)]*\s|\n/.test(meant[at - 1] ?? '');
    const isName = /\p{Lu}/u.test(beginsSentence ? lesson.to.slice(1) : lesson.to);
    const isSameWord = normalizePhrase(lesson.from) === normalizePhrase(lesson.to);
    return isName && isSameWord && lesson.from !== lesson.to && !isOrdinaryPhrase(lesson.to) ? [lesson] : [];
  });
}

/** "Tuesday" in the place of "Monday", or "Netlify" in that of "Vercel": what was heard was right, and the plan is new. */
function isChangeOfMind(state: LexiconState, { from, to }: EditLesson): boolean {
  if ([from, to].every((side) => COMMON_WORDS.has(normalizeToken(side)))) return true;
  const wasRight = isCommonWord(from) || findEntry(state, from) !== undefined;
  return wasRight && boundedDistance(soundKey(from), soundKey(to), 1) < 0;
}

/** From a dictation that the user has edited, who may have changed more than what was misheard. */
export function learnFromEditedText(
  state: LexiconState,
  before: string,
  after: string,
  options: LexiconOptions,
): EditOutcome {
  const lessons = lessonsOf(before, after).filter((lesson) => !isChangeOfMind(state, lesson));
  return learnLessons(state, [...lessons, ...capitalisedNames(before, after)], options);
}

/** From what the user says is a correction. */
export function learnFromEdit(
  state: LexiconState,
  before: string,
  after: string,
  options: LexiconOptions = DEFAULT_OPTIONS,
): EditOutcome {
  return learnLessons(state, lessonsOf(before, after), options);
}

/**
 * From what the user types in as heard and as meant. "John Smith" says nothing of every other John, and the marks of
 * "C++" belong to it. Of two sentences, only what differs is meant.
 */
export function learnTypedFix(
  state: LexiconState,
  heard: string,
  meant: string,
  options: LexiconOptions = DEFAULT_OPTIONS,
): EditOutcome {
  if ([heard, meant].some((side) => splitWords(side).length > MAX_LESSON_WORDS)) {
    const outcome = learnFromEdit(state, heard, meant, options);
    if (outcome.lessons.length > 0) return outcome;
  }
  const from = withoutOuterMarks(heard);
  const to = from === heard.trim() ? meant.trim() : withoutOuterMarks(meant);
  return learnLessons(state, from && normalizePhrase(to) && from !== to ? [{ from, to }] : [], options);
}

function learnLessons(
  state: LexiconState,
  lessons: readonly EditLesson[],
  { threshold }: LexiconOptions,
): EditOutcome {
  const outcome: EditOutcome = { rules: [], lessons: [] };
  for (const { from, to } of lessons) {
    const entry = upsertEntry(state, to, CORRECTED_BY_USER);
    if (normalizePhrase(from) !== normalizePhrase(to)) allowVariant(entry, normalizePhrase(from));
    outcome.lessons.push({ from, to, entryId: entry.id });
    // The user has taken an earlier correction back. Left in place, the two rules would swap the words for ever.
    state.rules = state.rules.filter(
      (rule) => rule.from !== normalizePhrase(to) || normalizePhrase(rule.to) !== normalizePhrase(from),
    );
    const rule = recordRule(state, from, to, {
      source: 'edit',
      entryId: entry.id,
      threshold,
      confirmNow: true,
    });
    if (rule) outcome.rules.push(rule);
    state.stats.lastLearnedAt = nowIso();
  }
  return outcome;
}

/** `text` is the dictation before its spelled letters were resolved. A spelled part of a file name is no word. */
export function mayLearnSpelling(word: string, text: string, correctsAHeardWord: boolean): boolean {
  const spelling = word.trim();
  if (!correctsAHeardWord || spelling.length < MIN_SPELLED_CHARS || looksLikeTranscriptionDebris(spelling))
    return false;
  const escaped = escapeRegExp(spelling);
  return !new RegExp(String.raw`\w\.${escaped}|${escaped}\.\w`, 'i').test(text);
}
