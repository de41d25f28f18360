// Whether a request may be made again. Only its meaning tells, so the model is asked for a word.
import type { RunRecord } from '../../../../shared/agent/run-record.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { askWord } from '../../../agent/loop/ask-word.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';

const REPEAT_PROMPT = serverPrompt('agent-repeat', 1);
const TASK_CHARS = 1000;

/** One that cannot be judged is taken to. */
export async function mayComeAgain({ id, task }: Pick<RunRecord, 'id' | 'task'>): Promise<boolean> {
  const asker = { task: { id, signal: AbortSignal.timeout(MINUTE_MS) } };
  const question = `${REPEAT_PROMPT}\n${cutText(task, TASK_CHARS)}`;
  const word = await askWord(asker, 'repeat', question).catch(() => '');
  return word.toLowerCase().replace(/[^a-z]/g, '') !== 'once';
}
