// What the steps of one reply have in common while they run.
import type { AgentImage, ToolCall } from '../../../../shared/agent/action.ts';
import { BatchAccess } from '../../tools/sharing/batch-access.ts';
import type { ToolResult } from '../../tools/tool.ts';
import type { RunSession } from '../session.ts';

export type StateSurface = 'page' | 'screen';

/** A step that changed the page or the window. */
export interface ActingStep {
  tool: string;
  /** In words: the tool and its target. */
  action: string;
  /** Its target's key, if it names one. */
  key: string | null;
  /** Counted from 1. */
  number: number;
  /** It submitted a form. */
  submits: boolean;
}

/** Steps whose effect has not been looked at yet. */
interface PendingLook {
  surface: StateSurface;
  before: string | null;
  /** A reading that a later step of the batch brought with it. */
  after: string | null;
  steps: ActingStep[];
}

export interface Batch {
  readonly run: RunSession;
  readonly calls: readonly ToolCall[];
  readonly access: BatchAccess;
  readonly prefetched: Map<ToolCall, Promise<ToolResult>>;
  /** For the model, in order. */
  readonly lines: string[];
  readonly images: AgentImage[];
  /** Each call that was run or refused. */
  readonly outcomes: { call: ToolCall; ok: boolean }[];
  readonly times: { toolMs: number; waitMs: number; screenshotMs: number; screenshots: number };
  pendingLook: PendingLook | null;
  openedTab: { id: number; label: string } | null;
  /** A step succeeded with a result that reads like trouble. */
  unexpected: boolean;
}

/** The steps that send something, order it or the like, as was found before they ran. Many a button only says "Book" or "OK". */
export const sendingSteps = new WeakSet<ToolCall>();

export function surfaceActedOn(tool: string): StateSurface | null {
  if (/^(?:page|tabs)\./.test(tool)) return 'page';
  return /^(?:screen|cursor)\./.test(tool) ? 'screen' : null;
}

/** The latest reading of what a tool acts on. */
export function stateFor({ seen }: RunSession, tool: string): string | null {
  return surfaceActedOn(tool) === 'screen' ? seen.screen : seen.page;
}
