// A routine that is made from a sentence is stored switched off, with the question "shall I save that?".
// The next thing that the person says may answer it.
import type { Routine } from '../../../../shared/agent/routines/routine.ts';
import { yesOrNo } from '../../../../shared/agent/spoken/answers.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { dismissAgent } from '../../../agent/runs/desk/desk.ts';
import { speakResult } from '../../../agent/runs/desk/voice.ts';
import { showOwnAnswer } from '../../../agent/runs/routing/own-answer.ts';
import { answerTo, savedAnswer } from '../../../agent/runs/routing/spoken-task.ts';
import { conversationOf } from '../../../agent/runs/start/start-run.ts';
import { saveTask } from '../../../agent/store/routines.ts';
import { closeQuestion } from '../../../agent/store/runs.ts';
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

function switchOn(draft: RoutineDraft): Said {
  const routine = confirmDraft(draft);
  const answer = savedAnswer(routine, said('Saved "{name}"', { name: routine.name }), draft.spoken);
  const { origin } = routine;
  // Its runs continue this exchange, which must no longer read as an open question.
  saveTask({
    ...routine,
    ...(origin && { origin: { ...origin, answer: answerTo(draft.spoken, answer).answer } }),
  });
  return answer;
}

function drop({ id, name }: Routine): Said {
  removeTask(id);
  return said('I have not saved "{name}".', { name });
}

/** `asked` is the request for the routine, whose language the answer is in. */
function reply(questionId: string, words: string, asked: string, ending: Said, ok: boolean): string {
  dismissAgent(questionId);
  closeQuestion(questionId, 'answered');
  const said = answerTo(asked, ending);
  showOwnAnswer(words, { ...said, ok, trigger: 'answer', conversation: conversationOf(questionId) });
  speakResult(said.answer);
  return said.answer;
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
    return reply(question.runId, text, draft.spoken, said('This is not saved in Incognito.'), false);
  const outcome = agreed ? switchOn({ ...draft, task }) : drop(task);
  return reply(question.runId, text, draft.spoken, outcome, true);
}
