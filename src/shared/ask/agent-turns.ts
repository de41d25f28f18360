// The turns of a chat that stand for work of the agent, and the fixed lines that they show.
import { isFiniteNumber } from '../basics/records.ts';
import { SECOND_MS } from '../basics/time.ts';
import { collapseSpaces } from '../text/strings.ts';
import type { AgentTurnState, AskChat, AskTurn } from './records.ts';

export const ASK_AGENT_LINES = {
  working: "On it — I'm doing this now. The result will appear here when it's done.",
  scheduled: 'Saved as a scheduled task.',
  failed: "I couldn't start on that. Your request is still here — try again in a moment.",
  interrupted: 'This stopped when Dorvane closed. Try again to pick it up.',
  /** For a voice command, an app to open, a song: these report on the bar, and the chat does not learn how it went. */
  noRun: "No new task was needed for this. Dorvane's bar shows how it went.",
};

const LINES = Object.values(ASK_AGENT_LINES);
const LEAST_PREVIEW = 12;

/** Turns of an older version say it by their text alone. */
const STATE_BY_LINE = new Map<string, AgentTurnState>([
  [ASK_AGENT_LINES.working, 'working'],
  [ASK_AGENT_LINES.failed, 'failed'],
  [ASK_AGENT_LINES.interrupted, 'failed'],
  [ASK_AGENT_LINES.scheduled, 'scheduled'],
]);

/** Null for an answer, and for whatever the user said. */
export function agentState({ role, text, agent }: AskTurn): AgentTurnState | null {
  if (role === 'user') return null;
  return agent?.state ?? STATE_BY_LINE.get(text.trim()) ?? null;
}

/** The routine of this turn is stored switched off, until the user says yes. */
export function awaitsYes(turn: AskTurn): boolean {
  return agentState(turn) === 'scheduled' && /[?؟]$/.test(turn.text.trim());
}

export function isAgentLine(text: string): boolean {
  return LINES.includes(text.trim());
}

/** The whole line that a cut preview began with. */
export function agentLineFor(preview: string): string | null {
  const start = preview.trim().replace(/…$/, '').trim();
  if (start.length < LEAST_PREVIEW) return null;
  return LINES.find((line) => line.startsWith(start)) ?? null;
}

/** Work that was cut off when the program ended. Gives the same chat when there is none. */
export function settleStaleWork(chat: AskChat, at: string): AskChat {
  if (!chat.turns.some((turn) => agentState(turn) === 'working')) return chat;
  const settled = (turn: AskTurn): AskTurn =>
    agentState(turn) === 'working'
      ? { ...turn, text: ASK_AGENT_LINES.interrupted, agent: { state: 'failed', doneAt: at } }
      : turn;
  return { ...chat, turns: chat.turns.map(settled) };
}

interface StartedRun {
  id: string;
  task: string;
  startedAt?: number;
}

/** A run is on the desk a little before its turn is in the chat. */
const EARLIER_MS = 5 * SECOND_MS;

function comparable(text: string): string {
  return collapseSpaces(text.toLowerCase())
    .replace(/[\s.!?؟،,]+$/, '')
    .trim();
}

/** The run that carries out a request made at `since`. `taken` are those that belong to other turns. */
export function matchRun<Run extends StartedRun>(
  runs: readonly Run[],
  text: string,
  since: number,
  taken: ReadonlySet<string> = new Set(),
): Run | null {
  const wanted = comparable(text);
  if (!wanted) return null;
  const startOf = ({ startedAt }: Run) => (isFiniteNumber(startedAt) ? startedAt : -Infinity);
  const matching = runs.filter((run) => {
    const task = comparable(run.task);
    const isSame = task !== '' && (task.includes(wanted) || wanted.includes(task));
    return isSame && !taken.has(run.id) && startOf(run) >= since - EARLIER_MS;
  });
  return matching.toSorted((one, other) => startOf(one) - startOf(other))[0] ?? null;
}

export function tookParts(ms: number): { unit: 's' | 'min'; value: number } | null {
  if (!isFiniteNumber(ms) || ms <= 0) return null;
  const seconds = Math.round(ms / SECOND_MS);
  return seconds < 60
    ? { unit: 's', value: Math.max(1, seconds) }
    : { unit: 'min', value: Math.round(seconds / 60) };
}
