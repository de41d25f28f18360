// A routine that is made from a sentence is stored switched off, with the question "shall I save that?".
// The next thing that the person says may answer it.
import type { Routine } from '../../../../shared/agent/routines/routine.ts';
import { yesOrNo } from '../../../../shared/agent/spoken/answers.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { dismissAgent, openCard, retire, updateCard } from '../../../agent/runs/desk/desk.ts';
import { speakResult } from '../../../agent/runs/desk/voice.ts';
import { savedAnswer } from '../../../agent/runs/routing/spoken-task.ts';
import { saveTask } from '../../../agent/store/routines.ts';
import { findTask, removeTask } from '../routine-list.ts';
import {
  confirmDraft,
  discardDraft,
  draftFrom,
  pendingDraft,
  rememberDraft,
  type RoutineDraft,
} from './draft.ts';

const ANSWER_WINDOW_MS = 10 * MINUTE_MS;
const QUESTION = 'Shall I save that?';

let asked: { runId: string; at: number } | null = null;

export function askToSave(routine: Routine, runId: string): void {
  if (routine.enabled) return;
  rememberDraft(draftFrom(routine, routine.origin?.said ?? '', 'model'));
  asked = { runId, at: Date.now() };
}

function switchOn(draft: RoutineDraft): string {
  const routine = confirmDraft(draft);
  const answer = savedAnswer(routine, `Saved "${routine.name}"`);
  // Its runs continue this exchange, which must no longer read as an open question.
  saveTask({ ...routine, ...(routine.origin && { origin: { ...routine.origin, answer } }) });
  return answer;
}

function drop({ id, name }: Routine): string {
  removeTask(id);
  return `I have not saved "${name}".`;
}

function reply(askingCard: string, task: string, text: string, ok: boolean): string {
  dismissAgent(askingCard);
  const entry = openCard({ task });
  updateCard(
    entry,
    ok ? { phase: 'done', status: text, result: text } : { phase: 'error', status: text, error: text },
  );
  retire(entry);
  speakResult(text);
  return text;
}

/** The reply when the words were the answer. Any other words end the question, and leave the routine switched off. */
export function takeAnswer(text: string, saidTo?: string): string | null {
  const question = asked;
  const draft = pendingDraft();
  asked = null;
  discardDraft();
  if (!question || !draft || Date.now() - question.at > ANSWER_WINDOW_MS) return null;
  if (saidTo && saidTo !== question.runId) return null;
  const agreed = yesOrNo(text, QUESTION);
  // It may have been edited, switched on or deleted on the Scheduled page meanwhile.
  const task = findTask(draft.task.id);
  if (agreed === null || !task) return null;

  if (isIncognito())
    return reply(question.runId, draft.spoken, 'Nothing is saved while incognito is on.', false);
  const outcome = agreed ? switchOn({ ...draft, task }) : drop(task);
  return reply(question.runId, draft.spoken, outcome, true);
}
