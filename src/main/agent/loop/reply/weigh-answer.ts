// What an answer is worth when the run has changed nothing: words may be all that was wanted, or a change is claimed that
// nobody made.
import { oneOf } from '../../../../shared/basics/records.ts';
import { within } from '../../../../shared/basics/time.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { askWord } from '../ask-word.ts';
import type { RunSession } from '../session.ts';
import { conditionsHeldTo } from '../standing.ts';

const ANSWER_PROMPT = serverPrompt('agent-answer', 1);
const ASK_MS = 5000;
const LOOKS_SHOWN = 4;
const LOOK_CHARS = 1500;
const TEXT_CHARS = 1000;

export type AnswerWorth = 'words' | 'shown' | 'open' | 'claimed';

/** What was proved, was refused, or was never to change anything needs no weighing. */
function needsWeighing(run: RunSession): boolean {
  const { task, policy, view, changed, judgement, handoff, declinedAfter } = run;
  if (changed || handoff || task.resume || view.resolvedBy || declinedAfter !== null) return false;
  if (policy.mode === 'ask' || judgement?.classification.shape === 'question') return false;
  return conditionsHeldTo(run).length === 0;
}

function whatItSaw({ history }: RunSession): string {
  const looks = history
    .slice(-LOOKS_SHOWN)
    .map(({ action, detail, result }) => `${action} -> ${detail ?? result}`);
  return looks.map((look) => cutText(look, LOOK_CHARS)).join('\n') || 'nothing';
}

/** An answer that cannot be weighed is taken for what it says. */
export async function weighAnswer(run: RunSession, answer: string): Promise<AnswerWorth> {
  if (!needsWeighing(run)) return 'words';
  const question = [
    ANSWER_PROMPT,
    `The request:\n${cutText(run.asked, TEXT_CHARS)}`,
    `What the assistant saw:\n${whatItSaw(run)}`,
    `Its answer:\n${cutText(answer, TEXT_CHARS)}`,
  ].join('\n\n');
  const word = await within(ASK_MS, askWord(run, 'answer', question), '');
  return oneOf(word.toLowerCase().replace(/[^a-z]/g, ''), ['words', 'shown', 'open', 'claimed'], 'words');
}
