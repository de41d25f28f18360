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
import { backupBeforeOverwrite } from './backups.ts';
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

async function vetChange(act: FileAct, options?: FileOpOptions): Promise<ToolResult | null> {
  const reason = guardRefusal(act, options);
  if (reason) return failed(reason);
  const { action, path } = act.change;
  const request = { ...act.change, detail: changeSaid(act), permanent: action === 'delete' };
  const declined = canBeUndone(act) ? null : await confirmationRefusal(request, options);
  if (declined)
    return failed(
      fail('DECLINED', `${declined} The command was not run. Do not write this file another way.`),
    );
  // What a command replaces is copied aside first, as by every tool that writes files.
  const copy = action === 'write' ? await backupBeforeOverwrite(path) : null;
  const needsCopy = copy && 'skipped' in copy && canBeUndone(act);
  return needsCopy
    ? failed(`no copy of ${path} could be kept (${copy.skipped}), so the command was not run.`)
    : null;
}

const isFile = (act: Act): act is FileAct => act.kind === 'file';

/** Null when the command may run. */
export async function confirmShellFileEffects(
  line: ShellLine,
  cwd = process.cwd(),
  options?: FileOpOptions,
): Promise<ToolResult | null> {
  if (!isStrict(options)) return null;
  const acts = readCommand(line, cwd);
  const untold = acts.find((act) => act.kind === 'untold');
  const changes = acts.filter(isFile);
  const asking = changes.filter((act) => !canBeUndone(act));
  if (asking.length > MAX_CHANGES) {
    return failed(
      fail(
        'USE_FILES_TOOLS',
        `this command changes ${asking.length} files, so it was not run. Write, copy, move and delete files with files.write, files.copy, files.move and files.delete, one at a time.`,
      ),
    );
  }
  for (const act of changes) {
    const refusal = await vetChange(act, options);
    if (refusal) return refusal;
  }
  return untold ? unreadable(untold.via) : null;
}
