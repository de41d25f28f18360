// Turns a request for later into a routine.
import { randomUUID } from 'node:crypto';
import type { Routine, Schedule } from '../../../../shared/agent/routines/routine.ts';
import { asTrimmed, isRecord, parseJson } from '../../../../shared/basics/records.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { askAgent } from '../../../agent/model/ask-agent.ts';
import { extractJsonObject } from '../../../agent/reasoning/reply/json-object.ts';
import { withNextRun } from '../routine-list.ts';
import { nowLine, readSchedule, workingDaysLine } from '../schedule/read-schedule.ts';
import { draftFrom } from './draft.ts';

const TASK_SYSTEM_PROMPT = serverPrompt('automation-task', 1);
const MAX_ANSWER_TOKENS = 1200;

interface Interpretation {
  task: Routine;
  summary: Said;
}

function newRoutine(name: string, instruction: string, schedule: Schedule, mayRunAlone: boolean): Routine {
  return withNextRun({
    id: randomUUID(),
    name,
    instruction,
    schedule,
    unattended: mayRunAlone && schedule.kind !== 'manual',
    enabled: true,
    createdAt: new Date().toISOString(),
  });
}

/**
 * By the model. "now" when the request is not for later; null when the model fails or its answer cannot be read.
 * Throws when nobody is signed in.
 */
export async function interpretTask(text: string): Promise<Interpretation | 'now' | null> {
  const reply = await askAgent({
    label: 'schedule-parse',
    system: TASK_SYSTEM_PROMPT,
    turns: [{ role: 'user', text: `${nowLine()} ${workingDaysLine()}\n\n${text}` }],
    json: true,
    think: false,
    maxTokens: MAX_ANSWER_TOKENS,
  });
  const answer = reply.ok ? parseJson(extractJsonObject(reply.text) ?? '') : null;
  if (!isRecord(answer)) return null;
  if (answer.now === true) return 'now';

  const routine = newRoutine(
    asTrimmed(answer.name) || 'Saved task',
    asTrimmed(answer.instruction) || text,
    readSchedule(answer.schedule),
    answer.unattended !== false,
  );
  if (!FLAGS.routines) return { task: routine, summary: said('Saved "{name}"', { name: routine.name }) };
  const { task, summary } = draftFrom(routine);
  return { task, summary };
}
