// The shape that the agent's work on each of the user's lists has, and what becomes of a change.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { fillPlaceholders, type Sayable } from '../../../../shared/language/said.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { type ListChange, logChange } from '../changes/change-log.ts';
import { recordChange } from '../changes/undo-stack.ts';

export interface ListRequest {
  args: UnknownRecord;
  /** In lower case. */
  action: string;
  context: ToolContext;
}

/** Null when the list has no such action. */
export type ListHandler = (request: ListRequest) => ToolResult | null | Promise<ToolResult | null>;

export const REMOVES: readonly string[] = ['remove', 'delete'];

export function badArguments(why: Sayable): ToolResult {
  return failed({ code: 'BAD_ARGS', message: fillPlaceholders(why) });
}

/** Answers for a change that was made, notes it, and keeps what undoes it. */
export function remember(
  change: ListChange,
  sentence: string,
  { runId }: ToolContext,
  putBack: () => string,
): ToolResult {
  const answer = `${sentence} Say "undo" to take it back.`;
  recordChange(answer, putBack);
  logChange(runId, change);
  return succeeded(answer);
}
