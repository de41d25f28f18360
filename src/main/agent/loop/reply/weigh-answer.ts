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
  unrecoveredFailures,
} from '../../reasoning/outcome/outcome.ts';
import { askWord } from '../ask-word.ts';
import type { RunSession } from '../session.ts';
import { actingSteps, conditionsHeldTo, endedAtNo, endedAtStop } from '../standing.ts';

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
    String.raw`(?<!\p{L})(?:تم|تمت|قمت|ضفت|أضفت|حطيت|حجزت|سجلت|حفظت|بعت|أرسلت|نقلت|مسحت|حذفت|غيرت)(?!\p{L})`,
  ),
  'iu',
);

/** All that was asked is proved, and nothing failed on the way. */
function isProved(run: RunSession): boolean {
  const held = conditionsHeldTo(run);
  return (
    held.length > 0 && held.every(({ status }) => status === 'met') && unrecoveredFailures(run.steps) === 0
  );
}

/** "I left out the private ones" is how proved work was meant. That something did not work out is a gap all the same. */
const tellsOfGap = (run: RunSession, answer: string) =>
  isProved(run) ? saysFailed(answer) : admitsGap(answer);

function needsWeighing(run: RunSession, answer: string, notAsked: boolean): boolean {
  const { task, policy, view, changed, handoff } = run;
  if (handoff || task.resume || view.resolvedBy || policy.mode === 'ask' || endedAtNo(run)) return false;
  return notAsked || tellsOfGap(run, answer) || (!changed && conditionsHeldTo(run).length === 0);
}

function whatStepsShowed({ history }: RunSession): string {
  const shown = history
    .slice(-STEPS_SHOWN)
    .map(({ action, detail, result }) => cutText(`${action} -> ${detail ?? result}`, STEP_CHARS));
  return shown.join('\n') || 'There were none.';
}

/** An answer that cannot be weighed is taken for what it says. */
export async function weighAnswer(run: RunSession, answer: string, notAsked = false): Promise<AnswerWorth> {
  const isAnswer = actingSteps(run).every(({ ok }) => ok) && !TELLS_OF_A_DEED.test(answer);
  if (isAnswer && run.judgement?.classification.shape === 'question') return 'words';
  // What was not done then is no fault that somebody would have to find.
  if (endedAtStop(run)) {
    if (!run.changed) return 'open';
    return admitsGap(answer) ? 'part' : 'not weighed';
  }
  if (!needsWeighing(run, answer, notAsked)) return 'not weighed';
  const question = [
    ANSWER_PROMPT,
    `The request:\n${cutText(run.asked, TEXT_CHARS)}`,
    `What the last steps showed:\n${whatStepsShowed(run)}`,
    `The answer:\n${cutText(answer, TEXT_CHARS)}`,
  ].join('\n\n');
  const reply = await within(ASK_MS, askWord(run, 'answer', question), '');
  const word = reply.toLowerCase().replace(/[^a-z]/g, '');
  const worth = oneOf(word, ['words', 'done', 'part', 'open', 'claimed'], 'not weighed');
  return worth === 'claimed' && run.changed ? 'done' : worth;
}
