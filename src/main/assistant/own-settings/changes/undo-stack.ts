// The changes that the agent has made to Dorvane since it started, for "undo". Nothing of it is saved.
import type { StepText } from '../../../../shared/agent/step-texts.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';

/** Beyond it a bare "undo" is not taken to be about Dorvane. */
export const UNDO_WINDOW_MS = 15 * MINUTE_MS;

const UNDO_DEPTH = 20;

interface UndoEntry {
  at: number;
  /** The sentence that confirmed the change. */
  summary: string;
  /** Answers with the sentence for the user. Throws, with nothing lost, when it cannot be done. */
  putBack(): string;
  /** Set when putting it back makes the agent ask less, or lets it see more: what that allows. */
  allows?: StepText;
}

/** The newest last. */
const stack: UndoEntry[] = [];
/** The agent has done something else since the last change. */
let isOvertaken = false;

export function noteOtherDeed(): void {
  isOvertaken = true;
}

/** When the change was made that a bare "undo" means, if it means one. */
export function undoMeantAt(): number | undefined {
  return isOvertaken ? undefined : lastChange()?.at;
}

export function recordChange(summary: string, putBack: UndoEntry['putBack'], allows?: StepText): void {
  isOvertaken = false;
  stack.push({ at: Date.now(), summary, putBack, allows });
  if (stack.length > UNDO_DEPTH) stack.shift();
}

export function lastChange(): UndoEntry | undefined {
  return stack.at(-1);
}

export function takeLastChange(): UndoEntry | undefined {
  return stack.pop();
}

/** For an undo that failed. */
export function restoreChange(entry: UndoEntry): void {
  stack.push(entry);
}

export function clearChanges(): void {
  stack.length = 0;
}
