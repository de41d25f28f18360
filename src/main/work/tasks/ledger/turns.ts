// What the ledger tells the model: at the start, at each self-check, and when "done" is not proved.
import type { DriftVerdict, LedgerItem, LongTask } from '../../../../shared/agent/tasks/long-task.ts';
import { HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { joinNotes, shortId } from '../../../agent/loop/channels.ts';
import { boxOf, progressOf, unverifiedItems, verdictOf } from './progress.ts';
import { MAX_LOG_ENTRIES } from './record.ts';
import { wordsOf } from './words.ts';

const SELF_CHECK_TURNS = 12;
const SELF_CHECK_MS = 10 * MINUTE_MS;
const MIN_TURNS_BETWEEN_CHECKS = 3;
const ACTIONS_JUDGED = 8;
const MIN_ACTIONS_FOR_DRIFT = 4;
const ACTIONS_SHOWN = 6;
const ACTION_CHARS = 160;
const UNVERIFIED_ITEM_CHARS = 100;

/** The goal and every item, as one text. */
export function subjectOf({ task, items }: LongTask): string {
  return [task, ...items.map(({ text }) => text)].join(' ');
}

export function selfCheckDue(
  { lastCheckTurn, lastCheckAt }: LongTask,
  turn: number,
  now = Date.now(),
): boolean {
  const turnsNeeded = now - lastCheckAt >= SELF_CHECK_MS ? MIN_TURNS_BETWEEN_CHECKS : SELF_CHECK_TURNS;
  return turn > 0 && turn - lastCheckTurn >= turnsNeeded;
}

export function driftOf(ledger: LongTask, actions: readonly string[]): DriftVerdict {
  const recent = actions.slice(-ACTIONS_JUDGED);
  const offTopic = wordsOf(recent.join(' ')).isDisjointFrom(wordsOf(subjectOf(ledger)));
  if (recent.length >= MIN_ACTIONS_FOR_DRIFT && offTopic) return 'drift';
  const { done, total } = progressOf(ledger);
  return ledger.selfChecks.at(-1)?.done === done && done < total ? 'stalled' : 'on-track';
}

function planLine(item: LedgerItem, index: number): string {
  const warning = verdictOf(item) === 'unverified' ? ' (ticked, NOT VERIFIED)' : '';
  return `${index + 1}. [${boxOf(item)}] ${item.text}${warning}${item.note ? ` — ${item.note}` : ''}`;
}

export function planLines({ items }: LongTask): string {
  if (items.length === 0) return 'No plan yet: write the to-do list now, one item per deliverable.';
  return ['Plan:', ...items.map(planLine)].join('\n');
}

export function startTurn(ledger: LongTask): string {
  return joinNotes([
    serverPrompt('agent-block-longtask-start', 1),
    `LONG TASK ${shortId(ledger.id)}. ${planLines(ledger)}`,
  ]);
}

/** `lastUpdate` is the ledger's, from before this run joined it. */
export function carriedTurn(ledger: LongTask, taskMd: string, now: number, lastUpdate: number): string {
  const hours = Math.round((now - lastUpdate) / HOUR_MS);
  const last = hours > 0 ? `, last ${hours} h ago` : '';
  return joinNotes([
    serverPrompt('agent-block-longtask-carry', 1),
    `CONTINUING A LONG TASK worked on in ${ledger.runs.length} earlier session(s)${last}. Progress: ${progressOf(ledger).line}.`,
    `TASK.md:\n${taskMd}`,
  ]);
}

/** Also enters the check in the ledger. */
export function selfCheckTurn(
  ledger: LongTask,
  turn: number,
  actions: readonly string[],
  taskMd: string,
  now = Date.now(),
): string {
  const verdict = driftOf(ledger, actions);
  const { done, line } = progressOf(ledger);
  ledger.selfChecks = [...ledger.selfChecks, { at: now, turn, verdict, done }].slice(-MAX_LOG_ENTRIES);
  ledger.lastCheckTurn = turn;
  ledger.lastCheckAt = now;
  ledger.updatedAt = now;
  const shown = actions.slice(-ACTIONS_SHOWN).map((action) => `- ${cutText(action, ACTION_CHARS)}`);
  return joinNotes([
    serverPrompt('agent-block-longtask-check', 1),
    `SELF-CHECK (${verdict.toUpperCase()}). Progress: ${line}.`,
    shown.length > 0 ? ['Your last actions:', ...shown].join('\n') : '',
    `TASK.md, as it is on disk now:\n${taskMd}`,
  ]);
}

/** Null when every ticked item has its proof. */
export function verifyTurn(ledger: LongTask, taskMd: string): string | null {
  const names = unverifiedItems(ledger).map(({ text }) => `"${cutText(text, UNVERIFIED_ITEM_CHARS)}"`);
  if (names.length === 0) return null;
  return joinNotes([
    serverPrompt('agent-block-longtask-verify', 1),
    `NOT VERIFIED (${names.length}): ${names.join('; ')}.`,
    `TASK.md, re-read from disk:\n${taskMd}`,
  ]);
}
