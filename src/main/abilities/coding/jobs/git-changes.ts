// Which files of a project changed while a job ran, as git sees them. What it was like before lies in the job's
// folder, so that the question can still be answered after a restart.
import fs from 'node:fs';
import { join } from 'node:path';
import { asRecord, asString, isRecord, parseJson } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { quietGit, repositoryAround } from '../../../agent/safety/shell/git/repository.ts';
import { runProgram } from '../../../core/process/run-program.ts';
import { sha256Hex } from '../../../core/store/digest.ts';
import { isFolder, textOf } from '../../../core/store/file-facts.ts';
import { changedSince, porcelainPaths } from '../records/job-file.ts';

const GIT_MS = 8 * SECOND_MS;
/** What `git status --porcelain` said. */
const GIT_BEFORE = 'git-before.txt';
/** What the status leaves out: the commit, and what the changed files held. */
const CONTENT_BEFORE = 'git-before.json';
/** Git's name for a tree without files, which every repository knows. */
const NOTHING = '4b825dc642cb6eb9a060e54bf8d69288fbee4904';
/** A larger file is known by its size and time. */
const MAX_HASHED_BYTES = 1_000_000;
/** More changed files than this are not looked into. */
const MAX_PRINTS = 2000;

async function git(cwd: string, ...args: string[]): Promise<string | null> {
  if (!isFolder(cwd)) return null;
  // Names in Arabic stay readable.
  const all = ['-c', 'core.quotePath=false', ...args];
  const result = await runProgram('git', all, {
    cwd,
    timeoutMs: GIT_MS,
    env: { ...process.env, ...quietGit() },
  });
  return result.ok ? result.stdout : null;
}

const statusOf = (cwd: string) => git(cwd, 'status', '--porcelain');

async function commitOf(cwd: string): Promise<string> {
  return (await git(cwd, 'rev-parse', '--verify', '--quiet', 'HEAD'))?.trim() || NOTHING;
}

/** Tells one content of a file, or of a folder that git knows nothing of, from another. */
async function printOf(path: string): Promise<string> {
  const stats = await fs.promises.stat(path).catch(() => null);
  if (!stats) return 'none';
  if (stats.isDirectory()) {
    const names = await fs.promises.readdir(path, { recursive: true }).catch(() => []);
    const files = names.toSorted((one, other) => (one < other ? -1 : 1)).slice(0, MAX_PRINTS);
    const facts = await Promise.all(files.map((name) => factsOf(join(path, name))));
    return sha256Hex(files.map((name, at) => `${name} ${facts[at]}`).join('\n'));
  }
  return stats.size > MAX_HASHED_BYTES ? factsOf(path) : sha256Hex(await fs.promises.readFile(path));
}

async function factsOf(path: string): Promise<string> {
  const stats = await fs.promises.stat(path).catch(() => null);
  if (!stats) return 'none';
  return stats.isDirectory() ? 'folder' : `${stats.size} ${stats.mtimeMs}`;
}

async function printsOf(root: string, paths: readonly string[]): Promise<Record<string, string>> {
  const known = paths.slice(0, MAX_PRINTS);
  const prints = await Promise.all(known.map((path) => printOf(join(root, path)).catch(() => 'unread')));
  return Object.fromEntries(known.map((path, at) => [path, prints[at] ?? '']));
}

/**
 * Whether git can give back all that a job changes there: the folder is kept in a repository, with nothing that waits to
 * be committed. One whose settings could start programs is not asked.
 */
export async function isAllCommitted(cwd: string): Promise<boolean> {
  if (repositoryAround(cwd)?.runsPrograms !== false) return false;
  const [status, kept] = await Promise.all([statusOf(cwd), git(cwd, 'ls-tree', '--name-only', 'HEAD', './')]);
  return status === '' && Boolean(kept);
}

/** Notes the project's state in the job's folder. Does nothing where git has no answer. */
export async function noteStateBefore(folder: string, cwd: string): Promise<void> {
  const [status, top, commit] = await Promise.all([
    statusOf(cwd),
    git(cwd, 'rev-parse', '--show-toplevel'),
    commitOf(cwd),
  ]);
  if (status === null) return;
  const root = top?.trim() || cwd;
  const prints = await printsOf(root, porcelainPaths(status));
  const write = (name: string, text: string) =>
    fs.promises.writeFile(join(folder, name), text).catch(() => {});
  await Promise.all([
    write(GIT_BEFORE, status),
    write(CONTENT_BEFORE, JSON.stringify({ root, commit, prints })),
  ]);
}

/**
 * The paths that changed since then: those whose status did, those that were committed meanwhile, and those that had
 * been changed before and now hold something else. Null when git cannot tell.
 */
export async function changesDuring(folder: string, cwd: string): Promise<string[] | null> {
  if (!fs.existsSync(join(folder, GIT_BEFORE))) return null;
  const after = await statusOf(cwd);
  if (after === null) return null;
  const changed = changedSince(textOf(join(folder, GIT_BEFORE)), after);

  const before = parseJson(textOf(join(folder, CONTENT_BEFORE)));
  if (!isRecord(before)) return changed;
  const { root, commit, prints } = before;
  const committed = await git(
    cwd,
    'diff',
    '--name-only',
    '--no-ext-diff',
    asString(commit),
    await commitOf(cwd),
  );
  const old = asRecord(prints);
  const now = await printsOf(asString(root), Object.keys(old));
  const rewritten = Object.keys(old).filter((path) => old[path] !== now[path]);
  return [...new Set([...changed, ...(committed?.split('\n').filter(Boolean) ?? []), ...rewritten])];
}

export async function diffStat(cwd: string): Promise<string> {
  return (await git(cwd, 'diff', '--stat', '--no-ext-diff'))?.trim() ?? '';
}
