// How the Office tools answer the model.
import { basename } from 'node:path';
import { asString, type UnknownRecord } from '../../../shared/basics/records.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { str } from '../../agent/tools/arguments.ts';
import { failed } from '../../agent/tools/failure.ts';
import type { ToolResult } from '../../agent/tools/tool.ts';
import { refuseChange } from '../../core/files/guard.ts';
import { resolvePath } from '../../core/files/resolve-path.ts';
import { measure } from '../files/operation.ts';
import type { OfficeAnswer } from './script/answer.ts';

export const LIMITS = { read: 14_000, changed: 12_000 } as const;

export const WHICH_FILE = 'which file? Give "path".';

export function capped(text: string, limit: number): string {
  const kept = cutText(text, limit);
  return kept === text ? text : `${kept}\n…(${text.length - kept.length} more characters)`;
}

const HINTS: readonly [reason: RegExp, hint: string][] = [
  [
    /0x80080005|CO_E_SERVER_EXEC_FAILURE/i,
    ' Office is busy or showing a dialog: ask the person to close the dialog, then try again.',
  ],
  [/no such file/i, ' Check the path with files.list.'],
  [
    /locked|in use|read-only/i,
    ' The file is open somewhere it cannot be changed (read-only, or another user): ask the person to close it.',
  ],
];

/** `what` is such as "Word could not read a.docx". `ifLost` follows when nobody knows how far the script got. */
export function officeFailure(what: string, answer: OfficeAnswer, ifLost = ''): ToolResult {
  const reason = asString(answer.error) || 'it gave no reason';
  const hint = HINTS.find(([pattern]) => pattern.test(reason))?.[1] ?? '';
  // Office ends its own sentences.
  return failed(`${what} — ${reason.replace(/\.\s*$/, '')}.${hint}${answer.lost ? ifLost : ''}`);
}

/** Where a document is to be saved. Throws why it may not be. */
export function saveTarget({ as }: UnknownRecord): string {
  const target = resolvePath(str(as));
  const refusal = target ? refuseChange(target) : WHICH_FILE;
  if (refusal) throw new Error(refusal);
  return target;
}

/** For a file that is not empty. */
export async function fileRecord(path: string): Promise<Pick<ToolResult, 'file'>> {
  const stats = await measure(path);
  return stats?.isFile() && stats.size > 0 ? { file: { path, name: basename(path), bytes: stats.size } } : {};
}
