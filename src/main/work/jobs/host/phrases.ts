// The few sentences about jobs that are answered without a run.
import { anySpelling } from '../../../../shared/language/arabic.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { either } from '../../../../shared/text/phrases.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';

/** The whole sentence is one of `phrases`, whose Arabic is in one spelling, perhaps behind one of `openings`. */
function sentenceOf(phrases: string, openings?: string): (sentence: string) => boolean {
  const opening = openings ? `(?:${either(openings)}[, ]+)?` : '';
  const pattern = new RegExp(`^${opening}${either(phrases)}$`);
  return (sentence) => pattern.test(trimEndOf(searchForm(sentence), /[.!?\s]/));
}

export const KEEP_GOING = sentenceOf(
  'keep going|carry on|(?:continue|resume) (?:the|that) job|(?:كمل|تابع|واصل|استكمل)ي?(?: المهمه| الشغل| العمل)?|استمري?',
  'ok|okay',
);
export const ACCEPT_AUTOMATION = sentenceOf(
  'turn (?:that|it) on|do that every time|accept (?:the|that) automation',
  'yes',
);

const APPROVE_ALL = sentenceOf(
  '(?:send|approve) (?:them|them all|all of them)|go ahead and send them|(?:ابعت|ابعث|ارسل)ي?هم(?: كلهم)?',
  'yes|ايوه|نعم',
);
const DECLINE_ALL = sentenceOf(
  "(?:don'?t|do not) send (?:them|it)|decline (?:them|it|all of them)|(?:لا|ما) ?ت(?:بعت|بعث|رسل)ي?(?:هم(?:ش| كلهم)?|ها|ه|هاش|وش)",
  'no|لا',
);
const APPROVE_IT = sentenceOf(
  '(?:send|approve) it|go ahead and send it|(?:ابعت|ابعث|ارسل)ي?(?:ها|ه)',
  'yes|ايوه|نعم',
);
const START_VERB = either('(?:please )?(?:start|create|make|begin|set up) (?:a )?(?:long )?job');
const BEFORE_JOB_TEXT = String.raw`(?:\s*[:,]\s*|\s+(?:to|that|for)\s+)`;
const START_IN_ARABIC = anySpelling(String.raw`ابدا مهمه(?: طويله)?(?:\s*[:،,]\s*|\s+(?=ل|عشان ))`);
const START_JOB = new RegExp(`^(?:${START_VERB}${BEFORE_JOB_TEXT}|${START_IN_ARABIC})(.*)$`, 'is');

/**
 * What the sentence says to every waiting action of a job. "Send it" is all of them only where one waits; after "don't send
 * it" nothing may go out.
 */
export function answerToAll(sentence: string, waiting: number): 'yes' | 'no' | null {
  if (APPROVE_ALL(sentence) || (waiting === 1 && APPROVE_IT(sentence))) return 'yes';
  return DECLINE_ALL(sentence) ? 'no' : null;
}

/** The job that the sentence asks for, or the empty text. */
export function jobAskedFor(sentence: string): string {
  return START_JOB.exec(sentence.trim())?.[1]?.trim() ?? '';
}
