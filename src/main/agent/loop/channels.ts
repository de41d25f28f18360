// The four audiences of a run: the person's card, their ears, the model, and the log.
import { cardWithTexts, type ConfirmCard } from '../../../shared/agent/confirm-card.ts';
import type { AgentRun, TodoItem } from '../../../shared/agent/run.ts';
import { said } from '../../../shared/language/said.ts';
import { cutText, firstLine } from '../../../shared/text/cut.ts';
import { withoutSecrets } from '../../core/files/secret-text.ts';
import { logger } from '../../core/log/logger.ts';
import { worthSaying } from '../reasoning/outcome/narration.ts';
import { NEXT_TURN } from './flow.ts';
import { blankUsage } from './new-session.ts';
import type { RunSession } from './session.ts';

const log = logger('agent');

const MADE_SHOWN = 12;
const HEADLINE_CHARS = 160;

/** Merges `patch` into the run's view and shows it. A finished card keeps no working detail. */
export function publish(run: RunSession, patch: Partial<AgentRun> = {}): void {
  const made = (run.made.size > 0 || run.view.made) && { made: [...run.made].slice(-MADE_SHOWN) };
  run.view = { ...run.view, ...patch, ...made, debug: null };
  const over = run.view.phase === 'done' || run.view.phase === 'error';
  run.task.onView(
    over
      ? { ...run.view, steps: [], todo: [], usage: blankUsage() }
      : { ...run.view, steps: [...run.steps], usage: { ...run.usage } },
  );
}

/** Shows what the run does by the way for as long as that takes. */
export async function showWhile<T>(
  run: RunSession,
  patch: Pick<AgentRun, 'phase' | 'status'>,
  work: () => Promise<T>,
): Promise<T> {
  const { status } = run.view;
  publish(run, patch);
  try {
    return await work();
  } finally {
    publish(run, { status });
  }
}

export function setTodo(run: RunSession, todo: TodoItem[]): void {
  run.todo = todo;
  publish(run, { todo });
}

/** Shows a line of the model's as the status, and speaks it unless it reports a setback. */
export function announce(run: RunSession, line: string): void {
  publish(run, { status: line });
  const spoken = worthSaying(line);
  if (spoken) run.task.speak(spoken);
}

/** Shows a card and waits for its answer. `why` is for the log, so it holds nobody's words. */
export async function showCard(run: RunSession, told: ConfirmCard, why: string): Promise<boolean> {
  const card = cardWithTexts(told, withoutSecrets);
  log.info(`a card: ${why}`);
  // Asked before it is shown, so that an answer given the moment it appears finds it waiting.
  const answer = run.task.requestConfirm(card);
  const before = run.view.status;
  publish(run, { phase: 'confirm', status: card.said?.title ?? card.title, confirm: card });
  const approved = await answer;
  log.info(`the card was answered with ${approved ? 'yes' : 'no'}`);
  // The question stands there only while it waits, and what was refused is no longer under way.
  publish(run, { phase: 'acting', status: approved ? before : said('Thinking'), confirm: null });
  return approved;
}

/** Adds a user turn. */
export function tellModel(run: RunSession, text: string): void {
  run.turns.push({ role: 'user', text });
}

/** Tells the model why its reply was not acted on, and ends the turn. */
export function sendBack(run: RunSession, text: string): typeof NEXT_TURN {
  tellModel(run, text);
  return NEXT_TURN;
}

/** Enough of an id to tell it from the others in a log. */
export function shortId(id: string): string {
  return id.slice(0, 8);
}

/** The first line of a text, at the length of a status line. */
export function headline(text: string): string {
  const line = firstLine(text.trim()).trim();
  return line.length > HEADLINE_CHARS ? `${cutText(line, HEADLINE_CHARS - 3)}…` : line;
}

/** The texts that are not empty, with a blank line between them. */
export function joinNotes(notes: readonly (string | false | null | undefined)[]): string {
  return notes.filter(Boolean).join('\n\n');
}
