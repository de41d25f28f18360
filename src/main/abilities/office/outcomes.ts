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

/** The first entries, a line each, and how many of them fit. One that is too long by itself says so. */
export function fitting(entries: readonly string[], limit: number): { text: string; count: number } {
  let length = 0;
  const tooMany = entries.findIndex((entry, index) => {
    length += entry.length + 1;
    return length > limit && index > 0;
  });
  const count = tooMany < 0 ? entries.length : tooMany;
  return { text: capped(entries.slice(0, count).join('\n'), limit), count };
}

/** How a change stands in a document that the person had open. */
export function openNote({ wasOpen, hadEdits }: OfficeAnswer, file: 'document' | 'workbook'): string {
  if (wasOpen !== true) return '';
  return hadEdits === true
    ? ` (The ${file} is open, with changes of the person's own that they have not saved. So it was changed there and NOT saved: tell them to look at it and to save it. Until then a mail would carry the file as it was.)`
    : ` (The ${file} was already open, so it was changed where it is and left open.)`;
}

/** How Office turns callers away while the person types in a cell, or a dialog is open. */
const BUSY = /0x(?:800AC472|80010001|8001010A)/i;
const WHILE_BUSY =
  'the person is typing in a cell, or a dialog of it is open. Ask them to press Enter or to close the dialog, then try again';

const HINTS: readonly [reason: RegExp, hint: string][] = [
  [
    /0x80080005|CO_E_SERVER_EXEC_FAILURE/i,
    ' Office is busy or showing a dialog: ask the person to close the dialog, then try again.',
  ],
  [/no such file/i, ' Check the path with files.list.'],
  [
    /locked|in use|being used|read-only/i,
    ' The file is open somewhere it cannot be changed (read-only, or another user): ask the person to close it.',
  ],
];

/** `what` is such as "Word could not read a.docx". `ifChanged` follows unless all is surely as it was. */
export function officeFailure(what: string, answer: OfficeAnswer, ifChanged = ''): ToolResult {
  const given = asString(answer.error) || 'it gave no reason';
  const reason = BUSY.test(given) ? WHILE_BUSY : given;
  const hint = HINTS.find(([pattern]) => pattern.test(reason))?.[1] ?? '';
  // Office ends its own sentences.
  const isAsBefore = !answer.lost && answer.mayHaveChanged !== true;
  return failed(`${what} — ${reason.replace(/\.\s*$/, '')}.${hint}${isAsBefore ? '' : ifChanged}`);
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
