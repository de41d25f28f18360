// A routine that is made from a sentence is stored switched off, with the question "shall I save that?".
// The next thing that the person says may answer it.
import { answeredTask, askedFor } from '../../../../shared/agent/answered-task.ts';
import { awaitsYes, type Routine } from '../../../../shared/agent/routines/routine.ts';
import { putsOff, yesOrNo } from '../../../../shared/agent/spoken/answers.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { deskEntry, dismissAgent } from '../../../agent/runs/desk/desk.ts';
import { questionContext } from '../../../agent/runs/desk/follow-up.ts';
import { speakResult } from '../../../agent/runs/desk/voice.ts';
import { showOwnAnswer } from '../../../agent/runs/routing/own-answer.ts';
import { answerTo, savedAnswer, tellOfRoutine } from '../../../agent/runs/routing/spoken-task.ts';
import { conversationOf } from '../../../agent/runs/start/start-run.ts';
import { deleteTask, listTasks, saveTask } from '../../../agent/store/routines.ts';
import { closeQuestion, listRuns } from '../../../agent/store/runs.ts';
import { findTask } from '../routine-list.ts';
import { confirmDraft, draftFrom, type RoutineDraft } from './draft.ts';

const ANSWER_WINDOW_MS = 10 * MINUTE_MS;
const QUESTION = 'Shall I save that?';

interface Question {
  /** The card that asks. */
  runId: string;
  draft: RoutineDraft;
}

let last: (Question & { at: number }) | null = null;

export function askToSave(routine: Routine, runId: string): void {
  if (routine.enabled) return;
  last = { runId, draft: draftFrom(routine), at: Date.now() };
}

/** Its runs continue the exchange that it came from, which must no longer read as an open question. */
function saveAnswered(routine: Routine, spoken: string): Said {
  const answer = savedAnswer(routine, said('Saved "{name}"', { name: routine.name }), spoken);
  const { origin } = routine;
  saveTask({
    ...routine,
    ...(origin && { origin: { ...origin, answer: answerTo(spoken, answer).answer } }),
  });
  return answer;
}

function drop({ id, name }: Routine): Said {
  deleteTask(id);
  return said('I have not saved "{name}".', { name });
}

/** In the language of the request for the routine. */
function reply(
  { runId, draft }: Question,
  words: string,
  ending: Said,
  how: { ok: boolean; refused?: boolean },
): string {
  dismissAgent(runId);
  closeQuestion(runId, how.refused ? 'refused' : 'answered');
  const said = answerTo(draft.spoken, ending);
  const conversation = conversationOf(runId);
  const question = answerTo(draft.spoken, draft.summary).answer;
  const follows = questionContext({ id: runId, task: draft.spoken, question });
  const task = answeredTask(draft.spoken, question, words);
  const answeredId = showOwnAnswer(task, { ...said, ...how, trigger: 'answer', conversation, follows });
  tellOfRoutine(answeredId, findTask(draft.task.id));
  speakResult(said.answer);
  return said.answer;
}

/** On the card or in the chat that `place` names, however long ago. */
function questionIn(place: string): Question | null {
  for (const routine of listTasks().filter(awaitsYes)) {
    const asking = listRuns().findLast(({ taskId }) => taskId === routine.id);
    if (asking?.outcome === 'asked' && (asking.id === place || routine.origin?.chatId === place))
      return { runId: asking.id, draft: draftFrom(routine) };
  }
  return null;
}

/** No run waits for the answer. */
export function asksToSave(runId: string): boolean {
  return questionIn(runId) !== null;
}

function lastQuestion(): Question | null {
  return last && Date.now() - last.at <= ANSWER_WINDOW_MS ? last : null;
}

/** "Maybe later": it stays switched off, and its question open. */
function leaveOpen({ draft }: Question): string {
  const { answer } = answerTo(
    draft.spoken,
    said('"{name}" waits under Scheduled until you switch it on.', { name: draft.task.name }),
  );
  speakResult(answer);
  return answer;
}

/**
 * The reply when the words were the answer. Any other words leave the routine switched off, and end the question for what
 * is said to no card in particular.
 */
export function takeAnswer(text: string, saidTo?: string): string | null {
  const question = saidTo === undefined ? lastQuestion() : questionIn(saidTo);
  // It may have been edited, switched on or deleted on the Scheduled page meanwhile.
  const task = findTask(question?.draft.task.id ?? '');
  if (question && task && awaitsYes(task) && putsOff(text)) return leaveOpen(question);
  last = null;
  const agreed = yesOrNo(text, QUESTION);
  if (!question || !task || agreed === null) return null;
  const { draft } = question;

  if (isIncognito()) return reply(question, text, said('This is not saved in Incognito.'), { ok: false });
  const outcome = agreed ? saveAnswered(confirmDraft({ ...draft, task }), draft.spoken) : drop(task);
  return reply(question, text, outcome, { ok: true, refused: !agreed });
}

/** "Make it eight": what a run saves for the same request, after whatever was asked and said, takes its place. */
export function dropReworded(runId = ''): void {
  const request = askedFor(deskEntry(runId)?.view.task);
  const isMeant = (routine: Routine) => awaitsYes(routine) && askedFor(routine.origin?.said) === request;
  for (const { id } of listTasks().filter(isMeant)) deleteTask(id);
}

/** For a routine that was switched on or deleted on the Scheduled page: its question has its answer. */
export function closeSaveQuestion(routineId: string): void {
  const asking = listRuns().findLast(({ taskId }) => taskId === routineId);
  const routine = findTask(routineId);
  // Or it would wait for a yes again as soon as it is switched off.
  if (routine?.enabled && awaitsYes({ ...routine, enabled: false }))
    saveAnswered(routine, routine.origin?.said ?? '');
  if (asking?.outcome !== 'asked' || (routine && awaitsYes(routine))) return;
  dismissAgent(asking.id);
  closeQuestion(asking.id, routine ? 'answered' : 'refused');
}
