// Tells the person's phone of a job, and takes the answers that come back from there.
import { randomBytes } from 'node:crypto';
import type { JobWatchView } from '../../../../../shared/agent/tasks/coding-watch.ts';
import { setKeepingLast } from '../../../../../shared/basics/bounded-map.ts';
import { HOUR_MS } from '../../../../../shared/basics/time.ts';
import { getSettings } from '../../../../core/store/settings.ts';
import { keysFor } from '../answers/keys.ts';
import {
  answeredText,
  type NoticeKind,
  questionButtons,
  readJobButton,
  telegramText,
} from '../notices/texts.ts';
import { jobPhone } from '../slots.ts';
import { answerQuestion } from './answer.ts';
import { watcher } from './watcher.ts';

/** How long a question can be answered from the phone. */
const TELEGRAM_ANSWER_WINDOW_MS = 6 * HOUR_MS;
const MAX_QUESTIONS = 20;
const MAX_ANSWER = 400;

interface PhoneQuestion {
  jobId: string;
  /** Of the question that it was sent for. A later one is not answered by it. */
  number: number;
  messageId: number | null;
  askedAt: number;
}

/** By the keys in their buttons. */
const questions = new Map<string, PhoneQuestion>();

export function forgetPhoneQuestions(): void {
  questions.clear();
}

/** Whatever the person's choice of notices is. */
export async function jobNotify(text: string): Promise<void> {
  await jobPhone.current?.sendJobMessage(text, [], { kind: 'info', force: true }).catch(() => null);
}

function phoneKind(kind: NoticeKind, { verdict }: JobWatchView) {
  if (kind === 'finished') return verdict === 'failed' ? 'failed' : 'finished';
  if (kind === 'needs-input') return 'question';
  return kind === 'stuck' ? 'failed' : 'attention';
}

export async function telegramNotice(
  kind: NoticeKind,
  view: JobWatchView,
  continuing: boolean,
): Promise<void> {
  const phone = jobPhone.current;
  if (!phone) return;
  const arabic = phone.telegramArabic() || getSettings().uiLanguage === 'ar';
  const text = telegramText(kind, view, arabic, { continuing });
  const options = {
    kind: phoneKind(kind, view),
    force: view.origin === 'telegram',
    still: () => watcher()?.get(view.id)?.phase === view.phase,
  } as const;
  const asked = kind === 'needs-input' ? watcher()?.question(view.id) : null;
  if (!asked || asked.kind === 'secret' || asked.answerBy === 'terminal') {
    await phone.sendJobMessage(text, [], options);
    return;
  }
  const key = `${view.id}-${randomBytes(2).toString('hex')}`;
  const question: PhoneQuestion = {
    jobId: view.id,
    number: asked.number,
    messageId: null,
    askedAt: Date.now(),
  };
  // Before it is sent, since the answer can be there before the sending has returned.
  setKeepingLast(questions, key, question, MAX_QUESTIONS);
  question.messageId = await phone.sendJobMessage(text, questionButtons(key, view, arabic), {
    ...options,
    still: () => stillWaits(question),
  });
}

export interface PhoneMessage {
  /** Of a pressed button; otherwise empty. */
  data: string;
  text: string;
  /** When it was written, in milliseconds. */
  at: number;
  /** The phone's own tasks run, or wait for an answer. */
  busy: boolean;
  ar: boolean;
}

const ANSWERED_ALREADY = ['That question is no longer waiting.', 'هذا السؤال لم يعد ينتظر.'] as const;

function stillWaits({ jobId, number }: PhoneQuestion): boolean {
  return watcher()?.question(jobId)?.number === number;
}

/** The newest question that the text answers. */
function answeredBy({ text, at, busy }: PhoneMessage): string | null {
  const said = text.trim();
  if (!said || busy || said.startsWith('/') || said.length > MAX_ANSWER) return null;
  const waiting = [...questions].toReversed().find(([, question]) => stillWaits(question));
  if (!waiting) return null;
  const [key, { jobId, askedAt }] = waiting;
  const asked = watcher()?.question(jobId);
  const isAnswer = asked?.kind === 'text' || (asked && keysFor(asked, said) !== null);
  return isAnswer && at >= askedAt ? key : null;
}

async function passOn(key: string, answer: string, arabic: boolean): Promise<void> {
  const question = questions.get(key);
  questions.delete(key);
  if (question?.messageId) jobPhone.current?.clearJobButtons(question.messageId);
  if (!question || !stillWaits(question)) return jobNotify(ANSWERED_ALREADY[arabic ? 1 : 0]);
  const { jobId, number } = question;
  const result = await answerQuestion(jobId, answer, 'person', number);
  await jobNotify(answeredText(result, arabic));
}

/** False when the message is not for a job. */
export async function telegramAnswer(message: PhoneMessage): Promise<boolean> {
  for (const [key, { askedAt }] of questions)
    if (Date.now() - askedAt > TELEGRAM_ANSWER_WINDOW_MS) questions.delete(key);
  const pressed = readJobButton(message.data);
  if (message.data && !pressed) return false;
  const key = pressed?.key ?? answeredBy(message);
  if (key === null) return false;
  await passOn(key, pressed?.answer ?? message.text.trim(), message.ar);
  return true;
}
