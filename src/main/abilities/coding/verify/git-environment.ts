// Nothing calls it yet: scratch copies of a repository, one as it was and one as it is, in which a code change is
// checked.
import fs from 'node:fs';
import { basename, join, resolve, sep } from 'node:path';
import { bestEffort, orElse } from '../../../../shared/basics/attempt.ts';
import { type CommandResult, type CommandRunner, execIn, npmBinary } from './commands.ts';
import type { ChangedFile } from './static-checks.ts';

const SCRATCH = '.tmp-verify-';
const MAX_ID_CHARS = 32;
const MODULES = 'node_modules';
const NAMED_UNTRACKED = 5;
const TEST_FILE_NAME = /^[\w.-]+\.test\.js$/;
/** Stands for the files as they lie there, committed or not. */
const WORKTREE = 'WORKTREE';
/** Marks a test that could not be built, by its command's text. */
export const BUILD_OF_BASE = 'build base for ';

export type FileStatus = Pick<ChangedFile, 'path' | 'status'>;

/** What a verification needs of a repository. */
export interface VerificationEnvironment {
  changedFiles(base: string, head: string): Promise<FileStatus[]>;
  /** Undefined when there is no such file. */
  readAt(revision: string, path: string): Promise<string | undefined>;
  testFilesAt(revision: string): Promise<string[]>;
  runSuite(): Promise<CommandResult>;
  runSuiteOnBase(): Promise<CommandResult>;
  runTypecheck(): Promise<CommandResult>;
  /** Undefined when the old code could not be prepared for it. */
  runTestAgainstBase(path: string): Promise<CommandResult | undefined>;
  diffText(base: string, head: string): Promise<string>;
  spotRead?: SpotReader;
}

export type SpotReader = (prompt: {
  system: string;
  user: string;
}) => Promise<{ reply: string; costUsd: number }>;

export interface GitEnvironment {
  env: VerificationEnvironment;
  resolvedHead: string;
  /** What the head does not hold. */
  caveats: string[];
  dispose(): Promise<void>;
}

const STATUSES = { A: 'added', M: 'modified', D: 'deleted' } as const;

/** A rename counts as a file that went and one that came. */
export function parseNameStatus(text: string): FileStatus[] {
  return text.split(/\r?\n/).flatMap((line): FileStatus[] => {
    const [status = '', path = '', to] = line.split('\t');
    if (status.startsWith('R') && to)
      return [
        { path, status: 'deleted' },
        { path: to, status: 'added' },
      ];
    const letter = status.charAt(0);
    return path && (letter === 'A' || letter === 'M' || letter === 'D')
      ? [{ path, status: STATUSES[letter] }]
      : [];
  });
}

function sanitiseRunId(id: string): string {
  return id.replace(/[^\w-]/g, '').slice(0, MAX_ID_CHARS) || 'run';
}

export function verifyOutDir(id: string): string {
  return SCRATCH + sanitiseRunId(id);
}

async function linkModules(repository: string, worktree: string): Promise<void> {
  // A junction needs no special right on Windows.
  await fs.promises.symlink(join(repository, MODULES), join(worktree, MODULES), 'junction').catch(() => {});
}

function isLink(path: string): boolean {
  return orElse(() => fs.lstatSync(path).isSymbolicLink(), false);
}

function removeLink(path: string): void {
  bestEffort(() => {
    try {
      fs.unlinkSync(path);
    } catch {
      fs.rmdirSync(path);
    }
  });
}

/** True when there was a link. A real folder of that name is left alone. */
function unlinkModules(worktree: string): boolean {
  const link = join(worktree, MODULES);
  if (!isLink(link)) return false;
  removeLink(link);
  return true;
}

/** What links lead to is never touched. */
function removeTree(path: string): void {
  if (isLink(path)) return removeLink(path);
  const stats = orElse(() => fs.lstatSync(path), null);
  if (!stats) return;
  if (!stats.isDirectory()) return bestEffort(() => fs.unlinkSync(path));
  for (const name of orElse(() => fs.readdirSync(path), [])) removeTree(join(path, name));
  bestEffort(() => fs.rmdirSync(path));
}

/** Removes a verification's own folder, and nothing else, whatever it is asked for. */
export function removeScratch(repository: string, folder: string): void {
  const scratch = resolve(folder);
  const isOwn = basename(scratch).startsWith(SCRATCH) && scratch.startsWith(resolve(repository) + sep);
  if (isOwn) removeTree(scratch);
}

/** Resolves the head, with a note on what it cannot hold. */
async function resolveHead(
  head: string,
  git: (...args: string[]) => Promise<CommandResult>,
): Promise<{ resolvedHead: string; caveats: string[] }> {
  if (head !== WORKTREE) return { resolvedHead: head, caveats: [] };
  const stash = await git('stash', 'create');
  const listed = await git('ls-files', '--others', '--exclude-standard');
  const untracked = listed.stdout.split(/\r?\n/).filter(Boolean);
  const names =
    untracked.slice(0, NAMED_UNTRACKED).join(', ') + (untracked.length > NAMED_UNTRACKED ? ', …' : '');
  const caveat = `${untracked.length} untracked file(s) were not verified — git stash create does not capture them: ${names}`;
  const commit = stash.stdout.trim() || (await git('rev-parse', 'HEAD')).stdout.trim();
  return { resolvedHead: commit || 'HEAD', caveats: untracked.length > 0 ? [caveat] : [] };
}

/**
 * Dispose of it afterwards. Verifications of one repository at the same time need different ids.
 * @public Nothing calls it yet
 */
export async function createGitEnvironment(
  repository: string,
  runId: string,
  options: { base: string; head?: string; exec?: CommandRunner; spotRead?: SpotReader },
): Promise<GitEnvironment> {
  const { base, head = WORKTREE, exec = execIn, spotRead } = options;
  const git = (...args: string[]) =>
    exec('git', ['-c', 'core.quotePath=false', ...args], { cwd: repository });
  const { resolvedHead, caveats } = await resolveHead(head, git);
  const scratch = join(repository, verifyOutDir(runId));
  const [baseTree, headTree] = [join(scratch, 'base'), join(scratch, 'head')];
  const at = (revision: string) => (revision === WORKTREE ? resolvedHead : revision);

  await fs.promises.mkdir(scratch, { recursive: true });
  await git('worktree', 'add', '--detach', baseTree, base);
  await git('worktree', 'add', '--detach', headTree, resolvedHead);
  await Promise.all([baseTree, headTree].map((tree) => linkModules(repository, tree)));

  async function runTestAgainstBase(path: string): Promise<CommandResult | undefined> {
    const file = basename(path);
    const [from, to] = [headTree, baseTree].map((tree) => join(tree, 'tests', file)) as [string, string];
    try {
      await fs.promises.copyFile(from, to);
    } catch {
      return undefined;
    }
    const compiler = join(repository, MODULES, 'typescript', 'bin', 'tsc');
    const built = await exec('node', [compiler, '-p', 'tsconfig.test.json'], { cwd: baseTree });
    if (built.exitCode !== 0) return { ...built, command: `${BUILD_OF_BASE}${file}: ${built.command}` };
    return exec('node', [`tests/${file}`], { cwd: baseTree });
  }

  const env: VerificationEnvironment = {
    changedFiles: async (from, to) =>
      parseNameStatus((await git('diff', '--name-status', from, at(to))).stdout),
    async readAt(revision, path) {
      const { exitCode, stdout } = await git('show', `${at(revision)}:${path}`);
      return exitCode === 0 ? stdout : undefined;
    },
    async testFilesAt(revision) {
      const { exitCode, stdout } = await git('ls-tree', '--name-only', at(revision), 'tests/');
      const names = stdout.split(/\r?\n/).map((line) => line.trim().replace(/^tests\//, ''));
      return exitCode === 0 ? names.filter((name) => TEST_FILE_NAME.test(name)) : [];
    },
    runSuite: () => exec(npmBinary(), ['test'], { cwd: headTree }),
    runSuiteOnBase: () => exec(npmBinary(), ['test'], { cwd: baseTree }),
    runTypecheck: () => exec(npmBinary(), ['run', 'typecheck'], { cwd: headTree }),
    runTestAgainstBase,
    diffText: async (from, to) => (await git('diff', '--no-ext-diff', from, at(to))).stdout,
    ...(spotRead && { spotRead }),
  };

  async function dispose(): Promise<void> {
    for (const tree of [baseTree, headTree]) unlinkModules(tree);
    for (const tree of [baseTree, headTree]) await git('worktree', 'remove', '--force', tree).catch(() => {});
    removeScratch(repository, scratch);
  }
  return { env, resolvedHead, caveats, dispose };
}
