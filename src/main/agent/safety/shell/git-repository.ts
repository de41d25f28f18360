// Git runs programs that a repository's own files name, also when it only reads. Whoever made the folder chose them.
import { globSync, readFileSync, statSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { splitWords } from '../../../../shared/text/strings.ts';

/** Drivers for diffs and filters, a signature check, and a fetch of what the repository left out. */
const RUNNING_KEYS = splitWords(`
  textconv command external clean smudge process program sshcommand alternaterefscommand promisor partialclone
  uploadpack`);
/** The last are files that bring settings of their own. A key may follow its section's name on the same line. */
const RUNS_PROGRAMS = new RegExp(
  String.raw`(?:^|\])\s*(?:${RUNNING_KEYS.join('|')})\s*=|^\s*\[\s*(?:include|alias)`,
  'im',
);

/** The switches that can be set from outside: no file-system monitor, no hooks, no pager, and no bare repository. */
const QUIET_SETTINGS = [
  ['core.fsmonitor', 'false'],
  ['core.hooksPath', '/dev/null'],
  ['safe.bareRepository', 'explicit'],
];

function textOf(file: string): string {
  try {
    return readFileSync(file, 'utf8');
  } catch {
    return '';
  }
}

function isThere(path: string): boolean {
  return statSync(path, { throwIfNoEntry: false }) !== undefined;
}

/** Where a work tree's settings lie: in its ".git", or where that file or its "commondir" points. */
function settingsFolders(root: string): string[] {
  const entry = join(root, '.git');
  const linked = /^gitdir: (.+)$/m.exec(textOf(entry))?.[1]?.trim();
  const own = linked ? resolve(root, linked) : entry;
  const common = textOf(join(own, 'commondir')).trim();
  return common ? [own, resolve(own, common)] : [own];
}

function repositoryAround(folder: string): string | null {
  if (isThere(join(folder, '.git'))) return folder;
  return dirname(folder) === folder ? null : repositoryAround(dirname(folder));
}

/** Whether reading this folder's repository could start a program that the repository names. */
export function repositoryRunsPrograms(folder: string): boolean {
  const root = repositoryAround(resolve(folder));
  if (!root) return false;
  return settingsFolders(root)
    .flatMap((settings) => [
      join(settings, 'config'),
      join(settings, 'config.worktree'),
      ...globSync('modules/**/config', { cwd: settings }).map((name) => join(settings, name)),
    ])
    .some((file) => RUNS_PROGRAMS.test(textOf(file)));
}

/** Keeps git from the programs that a switch turns off. */
export function quietGit(): Record<string, string> {
  const settings = QUIET_SETTINGS.flatMap(([key = '', value = ''], at) => [
    [`GIT_CONFIG_KEY_${at}`, key],
    [`GIT_CONFIG_VALUE_${at}`, value],
  ]);
  return {
    ...Object.fromEntries(settings),
    GIT_CONFIG_COUNT: String(QUIET_SETTINGS.length),
    GIT_NO_LAZY_FETCH: '1',
    GIT_OPTIONAL_LOCKS: '0',
    GIT_PAGER: 'cat',
    GIT_TERMINAL_PROMPT: '0',
  };
}
