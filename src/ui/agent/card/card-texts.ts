// The lines that the card writes about a run.
import { askedFor } from '../../../shared/agent/answered-task.ts';
import { questionOf } from '../../../shared/agent/confirm-card.ts';
import type { AgentRun, TodoItem } from '../../../shared/agent/run.ts';
import { MINUTE_MS, minutesAndSeconds, SECOND_MS } from '../../../shared/basics/time.ts';
import { etaLine, HANDOFF_LINE } from '../../../shared/jobs/wait-estimate.ts';
import { markdownToPlain } from '../../../shared/markdown/plain-text.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import { cutAtBlank } from '../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../shared/text/strings.ts';
import { phrase, type Translate } from '../../kit/language/phrase.ts';
import { runAnswer } from '../../../shared/agent/tasks/run-answer.ts';
import { briefAnswer } from './brief-answer.ts';
import type { CardView } from './card-state.ts';
import type { Microphone } from './voice/use-voice-capture.ts';

const TASK_LINE_CHARS = 48;
/** A space earlier than this share of the line is not worth cutting back to. */
const LEAST_KEPT_SHARE = 0.6;

const wholeSeconds = (ms: number) => Math.max(0, Math.round(ms / SECOND_MS));

function countdownText(until: number, now: number, t: Translate): string {
  const seconds = wholeSeconds(until - now);
  return seconds < 60 ? t('{seconds}s', { seconds }) : minutesAndSeconds(seconds);
}

export function elapsedText(startedAt: number, now: number, t: Translate): string {
  if (!startedAt) return '';
  const seconds = wholeSeconds(now - startedAt);
  const minutes = Math.floor(seconds / 60);
  if (minutes === 0) return t('{seconds}s', { seconds });
  return minutes < 60
    ? t('{minutes}m', { minutes })
    : t('{hours}h {minutes}m', { hours: Math.floor(minutes / 60), minutes: minutes % 60 });
}

export function stepDurationText(ms: number, t: Translate): string {
  if (ms < SECOND_MS) return t('{n}ms', { n: ms });
  return ms < MINUTE_MS
    ? t('{seconds}s', { seconds: Math.round(ms / 100) / 10 })
    : minutesAndSeconds(wholeSeconds(ms));
}

export function todoProgress(todo: readonly TodoItem[] = []): { done: number; total: number } | null {
  return todo.length > 0 ? { done: todo.filter(({ done }) => done).length, total: todo.length } : null;
}

export function shortTaskLine(task: string): string {
  const line = collapseSpaces(markdownToPlain(task));
  if (line.length <= TASK_LINE_CHARS) return line;
  const kept = cutAtBlank(line, TASK_LINE_CHARS, TASK_LINE_CHARS * LEAST_KEPT_SHARE);
  return `${kept.replace(/[ ,.;:—–-]+$/, '')}…`;
}

/** Empty for a run that has not handed its work to a job. */
export function handoffLine({ handoff }: AgentRun, now: number, t: Translate): string {
  if (!handoff) return '';
  return `${t(HANDOFF_LINE)} ${t(etaLine(handoff.wait, now))}`;
}

export function automationLine(when: Sayable, t: Translate): string {
  return `${t('Started by your automation')}: ${typeof when === 'string' ? when : t(when)}`;
}

export function listeningLine({
  heardSpeech,
  byKey,
  replyTo,
}: Pick<Microphone, 'heardSpeech' | 'byKey' | 'replyTo'>): string {
  if (!heardSpeech) return phrase('Listening');
  if (byKey) return phrase('Listening — let go, or press again, to send');
  return replyTo !== null
    ? phrase('Listening — stop talking to send it to the task')
    : phrase('Listening — stop talking to send');
}

/** The bar's main text, when neither the microphone nor the main process has anything to say. */
export function frontStatusLine({ run, finished, now }: CardView, t: Translate): string {
  if (!run) return t('Working');
  if (run.waitUntil) return `${t(run.status)} · ${countdownText(run.waitUntil, now, t)}`;
  if (run.automation && !finished) return automationLine(run.automation.when, t);
  if (finished && run.task) return shortTaskLine(askedFor(run.task));
  // The question stands below, and this says whose it is.
  if (run.confirm?.said) return shortTaskLine(askedFor(run.task)) || questionOf(run.confirm, t).title;
  return t(run.status) || askedFor(run.task) || t('Working');
}

/** An answer that is too short to take the place of the task stands under it: "408" alone would say little. */
export function shortAnswer(view: CardView, t: Translate): string {
  const { run, open, finished } = view;
  return run && finished && !open && !run.coding && !briefLine(view, '', t)
    ? markdownToPlain(runAnswer(run, t)).trim()
    : '';
}

/** What the closed card says of a finished run, in place of the status line. */
export function briefLine(view: CardView, followUpKey: string, t: Translate): string {
  const { run, open, finished, now } = view;
  if (!run || open || !finished) return '';
  if (!run.coding)
    return briefAnswer(handoffLine(run, now, t) || runAnswer(run, t), frontStatusLine(view, t));
  const { agent, question, canReply } = run.coding;
  const hint = canReply && followUpKey ? ` — ${t('Press {key} to reply', { key: followUpKey })}` : '';
  return `${agent}: ${question}${hint}`;
}
