// In Ask mode a run may only read and answer. Each step is screened as it comes up.
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import type { ToolCall } from '../../../shared/agent/action.ts';
import { classifyAction } from './action-class.ts';
import { safeTwin } from './shell/safe-twin.ts';

/** What lets a tool of no known class through: it only observes, or it reads from a connected service. */
export interface AskModeFacts {
  observation: boolean;
  connectorRead: boolean;
}

export function askModeAllows(tool: string, args: UnknownRecord, facts: AskModeFacts): boolean {
  const actionClass = classifyAction({ tool, args });
  return actionClass === 'unknown' ? facts.observation || facts.connectorRead : actionClass === 'read';
}

export function askModeRefusal(call: ToolCall): string {
  const twin = safeTwin(call);
  if (twin) return `REFUSED [ASK_MODE]: shell.run was not run. ${twin}`;
  return `REFUSED [ASK_MODE]: ${call.tool} was not run. This request is in Ask mode, so you may only read and answer — no clicks, typing, sending, saving or changing anything. Answer from what you can read. If the request needs something done, say what you would do and that the user can ask for it in Agent mode.`;
}
