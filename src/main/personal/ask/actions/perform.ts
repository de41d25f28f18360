// Does with an answer what the user asked: a note, tasks, a reminder, a document, or work for the agent.
import {
  ASK_ACTION_MESSAGES,
  type AskActionRequest,
  type AskActionResult,
} from '../../../../shared/ask/actions.ts';
import { agentTaskFor, answerNote, checklistNote, todosFrom } from '../../../../shared/ask/action-texts.ts';
import { answerPlainText } from '../../../../shared/ask/citation-marks.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { yesOrNo } from '../../../../shared/agent/spoken/answers.ts';
import { requestIn } from '../../../../shared/notes/spoken/thoughts.ts';
import { cutText, shortenText } from '../../../../shared/text/cut.ts';
import { sentencesOf } from '../../../../shared/text/sentences.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { daysFromNow } from '../../../../shared/times/grammar/calendar.ts';
import { timesIn } from '../../../../shared/times/grammar/said-time.ts';
import { logger } from '../../../core/log/logger.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { saveToGoogleDoc } from '../../gdocs/save.ts';
import { addNoteReturning, NOTES_READ_ONLY } from '../../notes/store/notes.ts';
import { createReminder } from '../../notes/store/reminders.ts';
import { askChats } from '../chats/ask-chats.ts';
import { isDoneAlready } from './done-already.ts';
import { startAgentWith } from './start-agent.ts';

const MAX_ARG = 200;
const NOTE_TITLE = 80;
const DOC_TITLE = 120;
const REMINDER_CHARS = 140;
const UNTITLED_DOC = 'Dorvane answer';

const { noted, oneTodo, oneTodoReminder, todos, todosReminders, noTodos } = ASK_ACTION_MESSAGES;
const { reminded, whenMissing, handed, noAnswer, failed } = ASK_ACTION_MESSAGES;
const refused = (message: string): AskActionResult => ({ ok: false, message });

interface Subject {
  question: string;
  answer: string;
  arg: string;
}

async function subjectOf({ chatId, turnId, arg }: AskActionRequest): Promise<Subject | null> {
  const turns = (await askChats().get(chatId))?.turns ?? [];
  const at = turns.findIndex(({ id, role }) => id === turnId && role === 'assistant');
  const answer = turns[at]?.text ?? '';
  if (!answer.trim()) return null;
  const question = turns.slice(0, at).findLast(({ role }) => role === 'user')?.text ?? '';
  return { question, answer, arg: cutText(collapseSpaces(arg), MAX_ARG) };
}

/** Nothing in incognito. */
function keepNote(text: string, title: string): string | undefined {
  return addNoteReturning(text, 'agent', Date.now(), { title: cutText(title, NOTE_TITLE) }).note?.id;
}

function saveNote({ question, answer }: Subject): AskActionResult {
  const noteId = keepNote(answerNote(question, answer), question);
  return noteId ? { ok: true, message: noted, noteId } : refused(NOTES_READ_ONLY);
}

/** "Today" alone names no time to be reminded at. */
function namesTime(text: string): boolean {
  return timesIn(text).some(({ said: { day, ...rest } }) => {
    const isToday = daysFromNow(day) === 0;
    return !isToday || Object.keys(rest).length > 0;
  });
}

function saveTasks({ question, answer }: Subject): AskActionResult {
  const items = todosFrom(answer);
  if (items.length === 0) return refused(noTodos);
  const noteId = keepNote(checklistNote(question, items), `To do: ${question}`);
  if (!noteId) return refused(NOTES_READ_ONLY);
  const now = Date.now();
  const timed = items.flatMap((text) => {
    const [when] = isDoneAlready(text) || !namesTime(text) ? [] : requestIn(text, 'reminder', now).times;
    return when ? [{ text, dueAt: when.at, repeat: when.repeat, fromNow: when.fromNow, noteId }] : [];
  });
  for (const reminder of timed) createReminder(reminder);
  const count = items.length;
  if (count === 1) return { ok: true, message: timed.length > 0 ? oneTodoReminder : oneTodo, noteId };
  return timed.length > 0
    ? { ok: true, message: todosReminders, params: { count, reminders: timed.length }, noteId }
    : { ok: true, message: todos, params: { count }, noteId };
}

/** The first sentence that says more than yes or no. */
function firstSentence(answer: string): string {
  const sentences = answerPlainText(answer).split('\n').flatMap(sentencesOf).map(collapseSpaces);
  const sentence = sentences.find((text) => text && yesOrNo(text) === null) ?? sentences[0] ?? '';
  return shortenText(sentence.replace(/[:：]$/, ''), REMINDER_CHARS);
}

function remind({ question, answer, arg }: Subject): AskActionResult {
  const now = Date.now();
  const [when] = arg ? requestIn(arg, 'reminder', now).times : [];
  if (!when) return refused(whenMissing);
  const text = firstSentence(answer) || cutText(question, REMINDER_CHARS);
  createReminder({ text, dueAt: when.at, repeat: when.repeat, fromNow: when.fromNow });
  return { ok: true, message: reminded, dueAt: when.at };
}

async function saveDoc({ question, answer, arg }: Subject): Promise<AskActionResult> {
  const title = cutText(arg || collapseSpaces(question), DOC_TITLE) || UNTITLED_DOC;
  const markdown = answerNote(question, answer);
  const { ok, message, values, url } = await saveToGoogleDoc({ title, markdown });
  return { ok, message, ...(values && { params: values }), ...(url && { url }) };
}

async function carryOut(kind: AskActionRequest['kind'], subject: Subject): Promise<AskActionResult> {
  switch (kind) {
    case 'note':
      return saveNote(subject);
    case 'todos':
      return saveTasks(subject);
    case 'reminder':
      return remind(subject);
    case 'gdoc':
      return saveDoc(subject);
    default: {
      const { question, answer, arg } = subject;
      const hasStarted = await startAgentWith(agentTaskFor(kind, question, answer, arg));
      return hasStarted ? { ok: true, message: handed } : refused(failed);
    }
  }
}

/** Never fails. */
export async function performAskAction(request: AskActionRequest): Promise<AskActionResult> {
  try {
    const subject = await subjectOf(request);
    if (!subject) return refused(noAnswer);
    const result = await carryOut(request.kind, subject);
    if (result.ok) noteUse('ask', `action-${request.kind}`);
    return result;
  } catch (error) {
    logger('ask').warn(`the ${request.kind} action failed:`, errorMessage(error));
    return refused(failed);
  }
}
