// What the browser tools share: sending a command, and turning its answer into a tool's result.
import { asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { num, str, tabOf } from '../../../agent/tools/arguments.ts';
import { failed } from '../../../agent/tools/failure.ts';
import { clip } from '../../../agent/tools/observation.ts';
import { KEEPS_TO_ITSELF, type ToolResult } from '../../../agent/tools/tool.ts';
import { browserCommand } from '../bridge/commands.ts';

export const NO_REASON = 'no reason given';

/** For a tool that works in the browser, and neither types nor presses anything that could send. */
export const BROWSES = { ...KEEPS_TO_ITSELF, app: 'browser' } as const;

const UNREADABLE_ORIGIN = /cannot access|must request permission|cannot be scripted/i;

function unreadableOriginHint(error: string): string | null {
  if (!UNREADABLE_ORIGIN.test(error)) return null;
  return `${error} — no manifest permission can grant this; Chrome refuses to script chrome://, chrome-extension://, devtools:// and Web Store pages from an extension. HINT: the page tools cannot work here, but screen.capture and cursor.click can — they act on pixels rather than on the page, and work on any window. Take a screen.capture and carry on from what you can see. If you meant to be on a different page, tabs.list will show the one you want.`;
}

/** For a command whose answer the model reads as it is. */
export async function browser(
  command: string,
  params: UnknownRecord,
  timeoutMs?: number,
): Promise<ToolResult> {
  const { ok, result, error = '' } = await browserCommand(command, params, timeoutMs);
  if (!ok) return failed(unreadableOriginHint(error) ?? (error || NO_REASON));
  return { ok, text: clip(typeof result === 'string' ? result : JSON.stringify(result ?? null)) };
}

/** For a command whose answer the tool puts into words. */
export async function withAnswer(
  command: string,
  params: UnknownRecord,
  timeoutMs: number | undefined,
  use: (answer: UnknownRecord) => ToolResult | Promise<ToolResult>,
): Promise<ToolResult> {
  const { ok, result, error } = await browserCommand(command, params, timeoutMs);
  return ok ? use(asRecord(result)) : failed(error || NO_REASON);
}

/** The call's tab and `ref`, and those of the named texts that it gave. */
export function aimOf<Key extends string>(args: UnknownRecord, ...texts: Key[]) {
  const given: Partial<Record<Key, string>> = {};
  for (const key of texts) if (str(args[key])) given[key] = str(args[key]);
  return { ...tabOf(args), ...(args.ref != null && { ref: num(args.ref, 0) }), ...given };
}
