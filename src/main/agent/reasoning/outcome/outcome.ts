// How a run ended, from plain facts about it.
import { ONLY_CLAIMED } from '../../../../shared/agent/run-record.ts';
import type { RunStep } from '../../../../shared/agent/run.ts';
import { either, wholeText, wholeWords } from '../../../../shared/text/phrases.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const OUTCOMES = {
  done: { ok: true, label: 'Done' },
  partly: { ok: true, label: 'Partly done' },
  unfinished: { ok: false, label: "Couldn't finish" },
  limit: { ok: false, label: 'Hit a limit' },
  stopped: { ok: false, label: 'Stopped by you' },
  asked: { ok: false, label: 'Needs you' },
  'handed-off': { ok: false, label: 'In the background' },
};

type OutcomeStatus = keyof typeof OUTCOMES;

export interface RunOutcome {
  status: OutcomeStatus;
  /** Whether the run counts as a success. */
  ok: boolean;
  label: string;
}

export interface OutcomeFacts {
  /** The run ended on the model's "done". */
  claimedDone: boolean;
  answer: string;
  cancelled: boolean;
  hitLimit: boolean;
  todoDone: number;
  todoTotal: number;
  /** `unrecoveredFailures` of the run's steps. */
  stepsFailed: number;
  stepsTotal: number;
  /** The last step that did more than look succeeded, so the run found a way past what failed before. */
  endedInWork: boolean;
  criteriaTotal: number;
  criteriaMet: number;
  /** "Send" was clicked, and nothing shows what came of it. */
  mayHaveSent: boolean;
  /** The model said done, but its answer refuses the task. */
  refused: boolean;
  /** It is known what the answer is worth, whatever words are in it: a letter may tell of something that was not finished. */
  isWeighed?: boolean;
}

const NO_ANSWER = wholeText(String.raw`(?:cancelled|stopped|done)\.?`);

const SAYS_FAILED = [
  wholeWords(
    "couldn'?t|could not|can'?t|cannot|wasn'?t able|was not able|weren'?t able|unable|won'?t be able|failed|failing",
    'not (?:yet )?(?:done|finished|completed?|possible|available)|partly|partially|only (?:managed|got|did)',
    'still (?:missing|open|left|to do)|left (?:undone|to do)|blocked',
  ),
  new RegExp(
    either(
      'مقدرتش|ماقدرتش|معرفتش|ماعرفتش|مش قادر|لم أستطع|لم استطع|لم أتمكن|لم اتمكن',
      'تعذر|تعذّر|فشل|لسه ما|ناقص|جزئي|جزئياً|ما اتعملش|متعملش',
    ),
  ),
];
/** What was not done may have been left alone on purpose, or be the user's to do: "You still need to sign it". */
const SAYS_UNDONE = wholeWords(
  "didn'?t|did not|haven'?t|have not|hasn'?t|has not|not there|remaining|still (?:needs?|have to|has to)",
);
/** Whoever leaves something out has looked at it, and chosen. */
const SAYS_LEFT_OUT = wholeWords('left out');

const SAYS_PARTLY = [
  wholeWords(
    '(?:partly|partially|half) (?:done|finished|completed?)',
    "(?:couldn'?t|could not) (?:finish|complete|get (?:it|this|that|everything) done)",
    'not (?:all|everything) (?:is|was|got) done',
  ),
  new RegExp(either('اتعمل جزء|خلصت جزء|لم أكمل|مقدرتش اكمل|مقدرتش أكمل')),
];

/** Whether an answer says that something did not work out. */
export function saysFailed(answer: string): boolean {
  return SAYS_FAILED.some((pattern) => pattern.test(answer));
}

/** Whether an answer says that something is still to be done, for whatever reason. */
export function saysUndone(answer: string): boolean {
  return saysFailed(answer) || SAYS_UNDONE.test(answer);
}

/** Whether an answer says of itself that something was not done. */
export function admitsGap(answer: string): boolean {
  return saysUndone(answer) || SAYS_LEFT_OUT.test(answer);
}

/** Whether a run's closing words say that somebody stopped it. */
export function wasStopped(answer: string): boolean {
  return /^\s*(?:cancell?ed|stopped)\b/i.test(answer);
}

function statusOf(facts: OutcomeFacts): OutcomeStatus {
  const { claimedDone, todoDone, todoTotal, stepsFailed, criteriaTotal, criteriaMet } = facts;
  if (facts.cancelled) return 'stopped';
  if (facts.hitLimit) return 'limit';
  if (criteriaTotal > 0 && criteriaMet === 0 && !facts.mayHaveSent) return 'unfinished';

  const answer = facts.answer.trim();
  const answered = answer !== '' && !NO_ANSWER.test(answer);
  const nothingUnmet = criteriaMet >= criteriaTotal;
  // Models often forget to tick items, so a claim with nothing against it is not held to the list. What was proved
  // outweighs a failed step.
  const hasWorked = facts.stepsTotal > 0 && (stepsFailed === 0 || criteriaMet > 0);
  const clean = claimedDone && answered && hasWorked && !admitsGap(answer) && nothingUnmet;
  const claimHolds = claimedDone && answered && !facts.refused;
  if (todoDone < todoTotal && !clean) {
    const didSome = todoDone > 0 ? answered : claimHolds && facts.endedInWork;
    return didSome ? 'partly' : 'unfinished';
  }

  if (!claimHolds) return 'unfinished';
  const saysPartly = !facts.isWeighed && SAYS_PARTLY.some((pattern) => pattern.test(answer));
  if (!nothingUnmet || saysPartly) return 'partly';
  // Proved conditions outweigh a failed step; without any, the failure stands.
  return stepsFailed > 0 && criteriaTotal === 0 ? 'partly' : 'done';
}

const outcome = (status: OutcomeStatus): RunOutcome => ({ status, ...OUTCOMES[status] });

export function runOutcome(facts: OutcomeFacts): RunOutcome {
  return outcome(statusOf(facts));
}

/** How an answer stands to what was asked. "words" are all that some requests want. */
export type AnswerWorth = 'words' | 'done' | 'part' | 'open' | 'claimed' | 'not weighed';

/** The outcome, unless the answer is worth less: what it says was not done, and what only it says was done. */
export function outcomeByAnswer(settled: RunOutcome, worth: AnswerWorth): RunOutcome {
  if (!settled.ok) return settled;
  if (worth === 'open') return outcome('unfinished');
  if (settled.status !== 'done') return settled;
  if (worth === 'claimed') return { ...outcome(ONLY_CLAIMED.outcome), label: ONLY_CLAIMED.outcomeLabel };
  return worth === 'part' ? outcome('partly') : settled;
}

export function askedOutcome(): RunOutcome {
  return outcome('asked');
}

export function handedOffOutcome(): RunOutcome {
  return outcome('handed-off');
}

/** A step that was refused before it ran broke nothing, so any later success makes up for it. */
const REFUSED_BEFORE_RUNNING = new Set([
  'NO_TARGET',
  'GOING_IN_CIRCLES',
  'GIVING_UP',
  'DEAD_TARGET',
  'USE_FILES_TOOLS',
  'OFF_PLAN',
  'ASK_MODE',
  'SECRET_REFERENCE',
  'WOULD_REPLACE_ALL',
  'COPY_FIRST',
  'NOT_A_CALENDAR_TASK',
  'SLOW_SCAN',
]);

/** How many failed steps were not followed by a success of a tool of the same family. */
export function unrecoveredFailures(steps: readonly RunStep[]): number {
  const laterSuccesses = new Set<string>();
  let count = 0;
  for (const { tool, ok, errorCode = '' } of steps.toReversed()) {
    if (tool === 'confirm') continue;
    const [family = tool] = tool.split('.');
    const recovered = REFUSED_BEFORE_RUNNING.has(errorCode)
      ? laterSuccesses.size > 0
      : laterSuccesses.has(family);
    if (ok) laterSuccesses.add(family);
    else if (!recovered) count++;
  }
  return count;
}

const TIMING_LINE = /^(?:read (?:all )?\d+(?: of \d+)? characters in \d+ms.*|version: \d+)$/gm;

/** A tool's result without what differs between two reads of the same thing. */
export function fingerprint(text: string): string {
  return collapseSpaces(text.replace(TIMING_LINE, ''));
}

/** A clock, a counter and the numbers of a page's elements tell nothing new. */
export const withoutNumbers = (text: string): string => text.replace(/\p{N}+/gu, '0');

export function sameObservation(first: string, second: string): boolean {
  return fingerprint(first) === fingerprint(second);
}
