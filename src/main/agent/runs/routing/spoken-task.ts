// A request for later is saved as a routine instead of being run.
import type { Routine } from '../../../../shared/agent/routines/routine.ts';
import type { FinishedRun } from '../../../../shared/agent/run-row.ts';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { describeRunTime, describeSchedule } from '../../../../shared/agent/routines/schedule.ts';
import { closingInArabic, failedWith } from '../../../../shared/agent/tasks/run-answer.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { plainTrouble } from '../../../../shared/basics/plain-trouble.ts';
import { isRtl } from '../../../../shared/language/direction.ts';
import { fillPlaceholders, said, type Said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { deepseekChat } from '../../../core/routes/model-routes.ts';
import { noteOwnStep } from '../../loop/finish/left-behind.ts';
import { CANCELLED } from '../../loop/flow.ts';
import { blankUsage } from '../../loop/new-session.ts';
import type { FollowUpContext } from '../../loop/task.ts';
import { askedOutcome } from '../../reasoning/outcome/outcome.ts';
import { saveTask } from '../../store/routines.ts';
import { recordRun } from '../../store/runs.ts';
import { type DeskEntry, openCard, retire, updateCard, withdrawCard } from '../desk/desk.ts';
import { speakResult } from '../desk/voice.ts';
import type { SpokenRequest } from '../request.ts';
import { routinesLink } from '../slots.ts';
import { countTask } from '../start/report-run.ts';
import { conversationOf, NOT_SIGNED_IN, withReferences } from '../start/start-run.ts';

const log = logger('agent');

export interface SpokenAnswer {
  ok: boolean;
  answer: string;
  runId?: string;
  scheduled?: true;
}

/** An answer of Dorvane's own in the language of the request, whatever that of the interface is. */
export function answerTo(request: string, closing: Said): { answer: string; closing?: Said } {
  return isRtl(request)
    ? { answer: closingInArabic(closing) }
    : { answer: fillPlaceholders(closing), closing };
}

/** The routine is kept switched off, until somebody says yes to it. */
const asksToSave = (summary: Said) => fillPlaceholders(summary).endsWith('?');

/** `request` is what was asked for, in the person's words. */
export function savedAnswer({ nextRunAt, schedule }: Routine, summary: Said, request: string): Said {
  if (asksToSave(summary)) return summary;
  if (!nextRunAt) return said('{summary}. It will only run when you ask.', { summary });
  const values = { summary, when: describeRunTime(nextRunAt, isRtl(request)) };
  return schedule.kind === 'once'
    ? said("{summary}. It runs {when}, and you'll find it under Scheduled and Jobs.", values)
    : said("{summary}. First run {when}, and you'll find it under Scheduled and Jobs.", values);
}

/** What the model is told of a routine that is saved. */
export function scheduledLine({ id, name, schedule, nextRunAt = NaN }: Routine): string {
  return `Scheduled in Dorvane: "${name}" — ${describeSchedule(schedule)}, next run ${describeRunTime(nextRunAt)} (local time). To change it, save it anew with "instead_of": "${id}". To cancel it: dorvane.automations {"action": "delete", "id": "${id}"}.`;
}

const NOT_SAVED_YET =
  'Understood, and not saved yet: the person is asked whether to. Where their answer agrees or leaves it to you, save this, changed only as they say.';

/** So that "make it seven", said next, changes what was understood and is no second routine. */
export function tellOfRoutine(runId: string, routine: Routine | undefined): void {
  if (!routine || (routine.enabled && !routine.nextRunAt)) return;
  const { name, instruction, schedule, enabled } = routine;
  const answer = enabled ? scheduledLine(routine) : NOT_SAVED_YET;
  noteOwnStep(runId, 'task.schedule', { name, instruction, schedule }, answer);
}

function endCard(entry: DeskEntry, ending: Partial<AgentRun>): void {
  updateCard(entry, ending);
  retire(entry);
}

function refuse(entry: DeskEntry, ending: Partial<AgentRun>): SpokenAnswer {
  endCard(entry, ending);
  return { ok: false, answer: ending.error ?? '' };
}

/** Null when it was saved. */
function whyNotSaved(routine: Routine): Said | null {
  try {
    const isSaved = saveTask(routine).some(({ id }) => id === routine.id);
    return isSaved ? null : said('This is not saved in Incognito.');
  } catch (error) {
    return said(plainTrouble(errorMessage(error)));
  }
}

/** Null when the words are a request for now after all, or no task could be read from them. A run can save one too. */
export async function saveSpokenTask(
  words: string,
  { trigger, approval, saidIn }: SpokenRequest,
): Promise<SpokenAnswer | null> {
  const asked = withReferences(words);
  const card = { phase: 'thinking', status: said('Saving that as a task'), task: asked } as const;
  const entry = openCard(card, { userWords: asked });
  const { id, startedAt } = entry.view;
  if (!deepseekChat().key) return refuse(entry, NOT_SIGNED_IN);
  const read = await routinesLink.current
    ?.interpretTask(asked)
    .catch((error: unknown) => log.warn('could not read a task:', error));
  if (entry.controller.signal.aborted)
    return refuse(entry, { phase: 'error', status: CANCELLED.text, ...failedWith(said(CANCELLED.text)) });
  if (!read || read === 'now') {
    withdrawCard(entry);
    return null;
  }

  const { answer, closing } = answerTo(words, savedAnswer(read.task, read.summary, words));
  const conversation = saidIn?.conversation ?? (saidIn?.runId ? conversationOf(saidIn.runId) : id);
  const routine: Routine = {
    ...read.task,
    ...(approval && { approvalMode: approval }),
    origin: {
      runId: saidIn?.runId ?? id,
      conversation,
      ...(saidIn?.chatId && { chatId: saidIn.chatId }),
      said: asked,
      answer,
    },
  };
  const notSaved = whyNotSaved(routine);
  if (notSaved) return refuse(entry, { phase: 'error', status: said('Not saved'), ...failedWith(notSaved) });
  const isOpen = asksToSave(read.summary);
  const outcome = isOpen ? askedOutcome() : { status: 'done', label: 'Done' };
  const record: FinishedRun = {
    id,
    taskId: routine.id,
    onlySaved: true,
    task: asked,
    startedAt: new Date(startedAt).toISOString(),
    ms: Date.now() - startedAt,
    ok: true,
    result: answer,
    ...(closing && { closing }),
    steps: [],
    usage: blankUsage(),
    outcome: outcome.status,
    outcomeLabel: outcome.label,
    startedBy: trigger,
    ...(conversation !== id && { conversation }),
  };
  recordRun(record);
  countTask(record);
  routinesLink.current?.onSaved?.(routine, id);
  tellOfRoutine(id, routine);
  const ending = isOpen
    ? ({ phase: 'ask', question: answer } as const)
    : ({ phase: 'done', result: answer } as const);
  endCard(entry, { ...ending, status: closing ?? answer, closing });
  speakResult(answer);
  return { ok: true, answer, runId: id, scheduled: true };
}

/** A routine that was saved from a conversation carries that conversation on whenever it runs. */
export function followFromOrigin({
  origin,
  bounds,
}: Pick<Routine, 'origin' | 'bounds'>): FollowUpContext | null {
  if (!origin?.said?.trim()) return null;
  const { said, answer, runId, conversation, byPerson } = origin;
  return {
    task: said,
    result: answer,
    ...(runId && { from: runId }),
    ...(conversation && { conversation }),
    ...(bounds?.wordsGrantNothing && !byPerson && { wordsGrantNothing: true }),
  };
}
