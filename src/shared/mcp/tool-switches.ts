// What the user and the server have decided about a tool: whether it is on, and whether its calls ask first.
import { asRecord, asTrimmed } from '../basics/records.ts';

/** The user's part. */
export interface ToolSwitch {
  enabled?: boolean;
  ask?: boolean;
  /** The mark of the tool that the user let run without asking. */
  as?: string;
}

/** A tool's annotations, as its server sent them, count only when they are exactly true. */
function says(annotations: unknown, hint: 'readOnlyHint' | 'destructiveHint'): boolean {
  return asRecord(annotations)[hint] === true;
}

export function isReadOnly(annotations: unknown): boolean {
  return says(annotations, 'readOnlyHint');
}

export function isDestructive(annotations: unknown): boolean {
  return says(annotations, 'destructiveHint');
}

export function isWriteTool(annotations: unknown): boolean {
  return !isReadOnly(annotations);
}

export function toolEnabled(choice: ToolSwitch | undefined): boolean {
  return choice?.enabled !== false;
}

/**
 * A tool that calls itself destructive asks whatever its switch says. So does one that is no longer what the user let run
 * without asking, which its `mark` tells.
 */
export function toolAsks(choice: ToolSwitch | undefined, annotations: unknown, mark?: string): boolean {
  if (isDestructive(annotations) && !isReadOnly(annotations)) return true;
  if (choice?.ask === false && choice.as && choice.as !== mark) return true;
  return typeof choice?.ask === 'boolean' ? choice.ask : isWriteTool(annotations);
}

/** The first line of a text that a server sent, cut to `max` characters. */
export function firstLine(text: unknown, max = 200): string {
  const [line = ''] = asTrimmed(text).split(/\r?\n/, 1);
  return line.length > max ? `${line.slice(0, max - 1)}…` : line;
}
