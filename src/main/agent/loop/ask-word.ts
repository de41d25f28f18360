// A question that the model answers with one word, beside the run's conversation. Many think first, so nothing caps the answer.
import { askAgent } from '../model/ask-agent.ts';
import { shortId } from './channels.ts';
import type { AgentTask } from './task.ts';

/** The empty text when no answer came. */
export async function askWord(
  { task }: { task: Pick<AgentTask, 'id' | 'signal'> },
  label: string,
  question: string,
): Promise<string> {
  const reply = await askAgent({
    label: `run ${shortId(task.id)} ${label}`,
    system: 'Answer with exactly one word.',
    turns: [{ role: 'user', text: question }],
    signal: task.signal,
  });
  return reply.ok ? reply.text : '';
}
