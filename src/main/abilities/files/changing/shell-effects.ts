// Holds a shell command to the rules of the file tools, for each file that its text says it would change.
import { said, type Said } from '../../../../shared/language/said.ts';
import { effectPlace } from '../../../agent/safety/shell/effect-place.ts';
import { changesOfEffect, filesPutBack } from '../../../agent/safety/shell/file-changes.ts';
import type { FileEffect } from '../../../agent/safety/shell/file-effects.ts';
import { lineFileEffects } from '../../../agent/safety/shell/followed-effects.ts';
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

const MAX_EFFECTS = 3;
function effectSaid({ action, via }: FileEffect, path: string): Said {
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

/** What the guard says of every place that one effect touches. */
function guardRefusal(path: string, effect: FileEffect, cwd: string, options?: FileOpOptions): string | null {
  const places = (written: string[] = []) => written.flatMap((text) => effectPlace(text, cwd) ?? []);
  const vet = effect.action === 'write' ? refuseChange : refuseAsWhole;
  const reasons = [
    vet(path, options),
    ...places(effect.to ? [effect.to] : []).map((place) => refuseChange(place, options)),
    ...places(effect.from).map((place) => refuse(place, options)),
  ];
  return reasons.find(Boolean) ?? null;
}

async function vetEffect(
  effect: FileEffect,
  cwd: string,
  options?: FileOpOptions,
): Promise<ToolResult | null> {
  const { action, target, via, to } = effect;
  const path = effectPlace(target, cwd);
  if (!path || (action === 'move' && to && !effectPlace(to, cwd))) return unreadable(via);
  const reason = guardRefusal(path, effect, cwd, options);
  if (reason) return failed(reason);
  const detail = effectSaid(effect, path);
  for (const { path: place } of changesOfEffect(effect, cwd)) {
    const request = { action, path: place, detail, permanent: action === 'delete' };
    const declined = await confirmationRefusal(request, options);
    if (declined)
      return failed(
        fail('DECLINED', `${declined} The command was not run. Do not write this file another way.`),
      );
  }
  return null;
}

/** Whether a command does nothing that would have to be asked about. What it replaces is then copied aside. */
async function keepsWayBack(line: ShellLine, cwd: string): Promise<boolean> {
  const replaced = filesPutBack(line, cwd);
  const copies = await Promise.all(replaced?.map((path) => backupBeforeOverwrite(path)) ?? []);
  return replaced !== null && copies.every((copy) => copy === null || 'path' in copy);
}

/** Null when the command may run. */
export async function confirmShellFileEffects(
  line: ShellLine,
  cwd = process.cwd(),
  options?: FileOpOptions,
): Promise<ToolResult | null> {
  const effects = isStrict(options) ? lineFileEffects(line, cwd) : [];
  if (effects.length > 0 && (await keepsWayBack(line, cwd))) return null;
  if (effects.length > MAX_EFFECTS) {
    return failed(
      fail(
        'USE_FILES_TOOLS',
        `this command changes ${effects.length} files, so it was not run. Write, copy, move and delete files with files.write, files.copy, files.move and files.delete, one at a time.`,
      ),
    );
  }
  for (const effect of effects) {
    const refusal = await vetEffect(effect, cwd, options);
    if (refusal) return refusal;
  }
  return null;
}
