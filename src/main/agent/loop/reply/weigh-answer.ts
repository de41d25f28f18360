// What an answer is worth where the steps do not tell: words may be all that was wanted, something may be claimed that
// nobody did, or the answer says itself that it was not done.
import { oneOf } from '../../../../shared/basics/records.ts';
import { within } from '../../../../shared/basics/time.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { either } from '../../../../shared/text/phrases.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import {
  type AnswerWorth,
  admitsGap,
  saysFailed,
  saysUndone,
  unrecoveredFailures,
} from '../../reasoning/outcome/outcome.ts';
import { verifyGoal } from '../../reasoning/goal/verdict.ts';
import { tidyRequest } from '../../reasoning/triage/fillers.ts';
import { givesOrder } from '../../reasoning/triage/rules.ts';
import { askWord } from '../ask-word.ts';
import { stepsLeftBy } from '../finish/left-behind.ts';
import type { RunSession } from '../session.ts';
import {
  actingSteps,
  conditionsHeldTo,
  endedAtNo,
  endedAtStop,
  failedAtEnd,
  mayHaveChanged,
} from '../standing.ts';

const ANSWER_PROMPT = serverPrompt('agent-answer', 1);
const ASK_MS = 5000;
const STEPS_SHOWN = 4;
const STEP_CHARS = 1500;
const TEXT_CHARS = 1000;

/** A question can go on to an order: "Am I free on Friday? If so, put the dentist in". */
const TELLS_OF_A_DEED = new RegExp(
  either(
    String.raw`\bI(?:['’]ve| have)?(?: just| also| now)? ${either(
      'added|booked|cancell?ed|changed|copied|created|deleted|filled|made|moved|opened|ordered|paid|put|removed',
      'renamed|replied|saved|scheduled|sent|set|submitted|turned|updated|written|wrote',
    )}\b`,
    String.raw`\bdone\b`,
    String.raw`(?<!\p{L})(?:تم|تمت|قمت|ضفت|أضفت|حطيت|حجزت|سجلت|حفظت|بعت|أرسلت|نقلت|مسحت|حذفت|غيرت)(?!\p{L})`,
  ),
  'iu',
);

/**
 * "I left out the private ones" is how work was meant in which nothing failed, and "I have not sent it" where all that was
 * asked is proved besides. That something did not work out is a gap all the same.
 */
function tellsOfGap(run: RunSession, answer: string): boolean {
  const held = conditionsHeldTo(run);
  const isOpen = held.some(({ status }) => status !== 'met');
  if (isOpen || unrecoveredFailures(run.steps) > 0) return admitsGap(answer);
  if (held.length > 0) return saysFailed(answer);
  return run.changed ? saysUndone(answer) : admitsGap(answer);
}

/** Words were asked for, and nothing else. */
const wantsWords = ({ judgement, task: { about } }: RunSession) =>
  judgement?.classification.shape === 'question' || (/[?؟]/.test(about) && !givesOrder(tidyRequest(about)));

/** Nothing went wrong but a look, and no deed is spoken of. */
const onlyAnswers = (run: RunSession, answer: string) =>
  !TELLS_OF_A_DEED.test(answer) && (!mayHaveChanged(run) || actingSteps(run).every(({ ok }) => ok));

function needsWeighing(run: RunSession, answer: string, leavesOut: boolean): boolean {
  const { task, policy, view, changed, handoff } = run;
  if (handoff || task.resume || view.resolvedBy || endedAtNo(run)) return false;
  return (
    leavesOut ||
    tellsOfGap(run, answer) ||
    failedAtEnd(run) !== undefined ||
    (!changed && policy.mode !== 'ask' && conditionsHeldTo(run).length === 0)
  );
}

function lastOf(steps: readonly string[]): string {
  const shown = steps.slice(-STEPS_SHOWN).map((step) => cutText(step, STEP_CHARS));
  return shown.join('\n') || 'There were none.';
}

/** What was done before the latest words is not done again for them. */
function whatStepsShowed({ task: { follows, retryOf }, history }: RunSession): string[] {
  const before = stepsLeftBy(follows?.from ?? retryOf?.from);
  const steps = history.map(({ action, detail, result }) => `${action} -> ${detail ?? result}`);
  return [
    ...(before.length > 0 ? [`What was done before its last words:\n${lastOf(before)}`] : []),
    `What the last steps showed:\n${lastOf(steps)}`,
  ];
}

/** An answer that cannot be weighed is taken for what it says. */
export async function weighAnswer(run: RunSession, answer: string, notAsked = false): Promise<AnswerWorth> {
  if (wantsWords(run) && onlyAnswers(run, answer)) return 'words';
  // What was not done then is no fault that somebody would have to find.
  if (endedAtStop(run)) {
    if (!run.changed) return 'open';
    return admitsGap(answer) ? 'part' : 'not weighed';
  }
  const leavesOut = notAsked && verifyGoal(run.goal).status !== 'COMPLETE';
  if (!needsWeighing(run, answer, leavesOut)) return 'not weighed';
  const question = [
    ANSWER_PROMPT,
    `The request:\n${[run.asked, ...run.heard].map((words) => cutText(words, TEXT_CHARS)).join('\n')}`,
    ...whatStepsShowed(run),
    `The answer:\n${cutText(answer, TEXT_CHARS)}`,
  ].join('\n\n');
  const reply = await within(ASK_MS, askWord(run, 'answer', question), '');
  const word = reply.toLowerCase().replace(/[^a-z]/g, '');
  const failed = failedAtEnd(run) !== undefined;
  const worth = oneOf(word, ['words', 'done', 'part', 'open', 'claimed'], failed ? 'part' : 'not weighed');
  return worth === 'claimed' && run.changed && !failed ? (leavesOut ? 'part' : 'done') : worth;
}
