// Holds a shell command to the rules of the file tools, for each file that it would change.
import { said, type Said } from '../../../../shared/language/said.ts';
import { type Act, canBeUndone, type FileAct } from '../../../agent/safety/shell/acts.ts';
import { readCommand } from '../../../agent/safety/shell/command.ts';
import type { ShellLine } from '../../../agent/safety/shell/words.ts';
import { fail, failed } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import {
  isStrict,
  refuse,
  refuseAsWhole,
  refuseChange,
  type FileOpOptions,
} from '../../../core/files/guard.ts';
import { backupBeforeOverwrite, backupLine } from './backups.ts';
import { confirmationRefusal } from './confirm.ts';

const MAX_CHANGES = 3;

function changeSaid({ change: { action, path }, via }: FileAct): Said {
  const values = { path, via };
  if (action === 'delete') return said('A command would permanently delete {path} ({via}).', values);
  if (action === 'move') return said('A command would move {path} ({via}).', values);
  return said('A command would write to {path} ({via}).', values);
}

function unreadable(via: string): ToolResult {
  return failed(
    fail(
      'USE_FILES_TOOLS',
      `this command changes a file (${via}) whose path cannot be read before it runs, so it was not run. Write the full path into the command, or use files.write, files.copy, files.move or files.delete.`,
    ),
  );
}

/** What the guard says of every place that one change touches. */
function guardRefusal(
  { change: { action, path, to, from } }: FileAct,
  options?: FileOpOptions,
): string | null {
  const vet = action === 'write' ? refuseChange : refuseAsWhole;
  return (
    vet(path, options) ?? (to ? refuseChange(to, options) : null) ?? (from ? refuse(from, options) : null)
  );
}

async function declined(act: FileAct, options?: FileOpOptions): Promise<ToolResult | null> {
  if (canBeUndone(act)) return null;
  const request = { ...act.change, detail: changeSaid(act), permanent: act.change.action === 'delete' };
  const refusal = await confirmationRefusal(request, options);
  return refusal
    ? failed(fail('DECLINED', `${refusal} The command was not run. Do not write this file another way.`))
    : null;
}

/** What a command replaces is copied aside first, as by every tool that writes files. */
async function keepCopy(act: FileAct, kept: (sentence: string) => void): Promise<ToolResult | null> {
  const { action, path } = act.change;
  const copy = action === 'write' ? await backupBeforeOverwrite(path) : null;
  // Nobody was asked, as it could be put back.
  if (copy && 'skipped' in copy && canBeUndone(act))
    return failed(`no copy of ${path} could be kept (${copy.skipped}), so the command was not run.`);
  if (copy) kept(`${path} was replaced.${backupLine(copy)}`);
  return null;
}

const isFile = (act: Act): act is FileAct => act.kind === 'file';

/** Null when the command may run. With `kept`, it is about to: that is told which copies were made of what it replaces. */
export async function confirmShellFileEffects(
  line: ShellLine,
  cwd = process.cwd(),
  options: FileOpOptions & { kept?: (sentence: string) => void } = {},
): Promise<ToolResult | null> {
  if (!isStrict(options)) return null;
  const acts = readCommand(line, cwd);
  const changes = acts.filter(isFile);
  const reason = changes.map((act) => guardRefusal(act, options)).find(Boolean);
  if (reason) return failed(reason);
  const untold = acts.find((act) => act.kind === 'untold');
  if (untold) return unreadable(untold.via);
  const asking = changes.filter((act) => !canBeUndone(act));
  if (asking.length > MAX_CHANGES) {
    return failed(
      fail(
        'USE_FILES_TOOLS',
        `this command changes ${asking.length} files, so it was not run. Write, copy, move and delete files with files.write, files.copy, files.move and files.delete, one at a time.`,
      ),
    );
  }
  const { kept } = options;
  for (const act of changes) {
    const refusal = await declined(act, options);
    if (refusal) return refusal;
  }
  for (const act of kept ? changes : []) {
    const refusal = kept && (await keepCopy(act, kept));
    if (refusal) return refusal;
  }
  return null;
}
