// What the chat with the user is in the middle of.
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';

/** The answer to a question counts only if it was written after the question reached the chat, by Telegram's clock. */
interface Asked {
  /** When the question reached the chat, in milliseconds; null until then. */
  reachedAt: number | null;
  /** Its words. */
  question?: string;
}

export interface ChatState {
  /** The task from Telegram that is running now. `runId` is null until its run is known. */
  running: { runId: string | null; task: string } | null;
  /** That task's open card. */
  pendingConfirm: (Asked & { key: string; confirmId: string }) | null;
  /** The task that ended last, and its question when it ended with one. */
  last: { runId: string; task: string; endedAt: number; asked: string | null; bounds?: RunBounds } | null;
  /** The chat is held in Arabic. */
  ar: boolean;
  /** What the user is called; may be empty. */
  name: string;
  /** The card of a task from elsewhere that was last sent to the phone. */
  deskConfirm: (Asked & { key: string; at: number }) | null;
}

export function emptyChatState(): ChatState {
  return { running: null, pendingConfirm: null, last: null, ar: false, name: '', deskConfirm: null };
}
