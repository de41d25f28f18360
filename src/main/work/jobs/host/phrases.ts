// The few sentences about jobs that are answered without a run.
import { anySpelling, searchForm } from '../../../../shared/language/arabic.ts';
import { either } from '../../../../shared/text/phrases.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

/** The whole sentence is one of `phrases`, whose Arabic is in one spelling, perhaps behind one of `openings`. */
function sentenceOf(phrases: string, openings?: string): (sentence: string) => boolean {
  const opening = openings ? `(?:${either(openings)}[, ]+)?` : '';
  const pattern = new RegExp(`^${opening}${either(phrases)}$`);
  return (sentence) => pattern.test(collapseSpaces(trimEndOf(searchForm(sentence), /[.!?\s]/)));
}

export const KEEP_GOING = sentenceOf(
  'keep going|carry on|(?:continue|resume) (?:the|that) job|(?:كمل|تابع|استكمل)(?: المهمه)?|استمر',
  'ok|okay',
);
export const ACCEPT_AUTOMATION = sentenceOf(
  'turn (?:that|it) on|do that every time|accept (?:the|that) automation',
  'yes',
);

const APPROVE_ALL = sentenceOf(
  '(?:send|approve) (?:them|it|them all|all of them)|go ahead and send (?:them|it)',
  'yes',
);
const DECLINE_ALL = sentenceOf("(?:don'?t|do not) send (?:them|it)|decline (?:them|it|all of them)", 'no');
const SPOKEN_YES = sentenceOf(
  [
    'yes|yeah|yep|ok|okay|sure|approve|(?:approve|allow|send|post|do) it|go ahead',
    'نعم|ايو[ها]|موافقه?|ماشي|(?:ابعت|ابعث|ارسل)ي?(?:ها|ه)',
  ].join('|'),
);
const SPOKEN_NO = sentenceOf(
  [
    "no|nope|don'?t|do not|decline|cancel|(?:decline|cancel|skip) it|not that",
    'لا|لاء|بلاش|الغي?(?:ها|ه)?|الغاء|(?:لا|ما) ت(?:بعت|بعث|رسل)ي?(?:ها|ه)?ش?',
  ].join('|'),
);

const START_VERB = either('(?:please )?(?:start|create|make|begin|set up) (?:a )?(?:long )?job');
const BEFORE_JOB_TEXT = String.raw`(?:\s*[:,]\s*|\s+(?:to|that|for)\s+)`;
const START_IN_ARABIC = anySpelling(String.raw`ابدا مهمه(?: طويله)?(?:\s*[:،,]\s*|\s+(?=ل|عشان ))`);
const START_JOB = new RegExp(`^(?:${START_VERB}${BEFORE_JOB_TEXT}|${START_IN_ARABIC})(.*)$`, 'is');

/** What the sentence says to every waiting action of a job. */
export function answerToAll(sentence: string): 'yes' | 'no' | null {
  if (APPROVE_ALL(sentence)) return 'yes';
  return DECLINE_ALL(sentence) ? 'no' : null;
}

/** What the sentence says to the one card in front of the person. */
export function answerToCard(sentence: string): boolean | null {
  if (SPOKEN_YES(sentence)) return true;
  return SPOKEN_NO(sentence) ? false : null;
}

/** The job that the sentence asks for, or the empty text. */
export function jobAskedFor(sentence: string): string {
  return START_JOB.exec(sentence.trim())?.[1]?.trim() ?? '';
}
