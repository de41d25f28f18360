// How the Office tools answer the model, and how they come to the files that they are given.
import { basename } from 'node:path';
import { asString, type UnknownRecord } from '../../../shared/basics/records.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { str } from '../../agent/tools/arguments.ts';
import { failed } from '../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../agent/tools/tool.ts';
import { refuse, refuseChange } from '../../core/files/guard.ts';
import { resolvePath } from '../../core/files/resolve-path.ts';
import { backupBeforeOverwrite, backupLine } from '../files/changing/backups.ts';
import { confirmed } from '../files/changing/change.ts';
import { measure, onVetted } from '../files/operation.ts';
import type { OfficeAnswer } from './script/answer.ts';
import { saveFormat } from './script/frame.ts';

export const LIMITS = { read: 14_000, changed: 12_000 } as const;

const WHICH_FILE = 'which file? Give "path".';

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

/** After a change that may have been saved although no answer came. */
export function mayHaveChanged(backup: string): string {
  return ` It may have been changed all the same: read it before you try again.${backup}`;
}

/** Runs `operate` on the file that "path" names. What it throws becomes a failure. */
export async function onOfficeFile(
  { path }: UnknownRecord,
  onlyReads: boolean,
  operate: (path: string) => Promise<ToolResult>,
): Promise<ToolResult> {
  const written = str(path);
  if (!resolvePath(written)) return failed(WHICH_FILE);
  return onVetted(written, undefined, operate, onlyReads ? refuse : refuseChange);
}

/** Where a document is to be saved. Throws why it may not be. */
export function saveTarget({ as }: UnknownRecord): string {
  const target = resolvePath(str(as));
  const refusal = target ? refuseChange(target) : WHICH_FILE;
  if (refusal) throw new Error(refusal);
  return target;
}

function isSavable(target: string, app: 'word' | 'excel'): boolean {
  try {
    return Boolean(saveFormat(target, app));
  } catch {
    return false;
  }
}

/**
 * Before Office writes over a file that is there: asks the run, and keeps a copy. Gives the sentence about the copy, or
 * the answer when the person declines. A target that Office will not save to is left to the refusal of that.
 */
export async function clearTarget(
  target: string,
  app: 'word' | 'excel',
  context: ToolContext,
): Promise<string | ToolResult> {
  if (!(await measure(target)) || !isSavable(target, app)) return '';
  const detail = `Overwrite ${target}.`;
  const declined = await confirmed({ action: 'write', path: target, detail }, context);
  return declined ?? backupLine(await backupBeforeOverwrite(target));
}

/** For a file that is not empty. */
export async function fileRecord(path: string): Promise<Pick<ToolResult, 'file'>> {
  const stats = await measure(path);
  return stats?.isFile() && stats.size > 0 ? { file: { path, name: basename(path), bytes: stats.size } } : {};
}
