// Git runs programs that a repository's own files name, also when it only reads. Whoever made the folder chose them.
import { readFileSync, statSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { platform } from '../../../../../platform/current.ts';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { repositoriesWithin } from './index-file.ts';

/** Every key of these sections is without effect on reading, or only shapes what is shown. */
const ANY_KEY = /^/;
const keys = (names: string) => new RegExp(`^(?:${names.trim().split(/\s+/).join('|')})$`, 'i');
/** What a repository's own settings may hold, by section. Anything else could name a program. */
const HARMLESS = new Map<string, RegExp>([
  [
    'core',
    keys(`repositoryformatversion filemode bare logallrefupdates symlinks ignorecase precomposeunicode autocrlf safecrlf
      eol longpaths abbrev quotepath untrackedcache protectntfs protecthfs commentchar whitespace preloadindex
      sparsecheckout sparsecheckoutcone hidedotfiles hookspath`),
  ],
  ['remote', keys('url pushurl fetch push tagopt prune mirror skipdefaultupdate gh-resolved')],
  ['branch', keys('remote pushremote merge rebase description vscode-merge-base gh-merge-base')],
  ['submodule', keys('url active branch fetchrecursesubmodules recurse')],
  ['extensions', keys('worktreeconfig')],
  ['lfs', keys('repositoryformatversion url locksverify')],
  ...['user', 'color', 'pull', 'push', 'commit', 'init', 'advice', 'gui'].map(
    (section) => [section, ANY_KEY] as const,
  ),
]);

const HEADER = /^\s*\[(\w+)(?:[ \t]+"(?:[^"\\]|\\.)*")?\]\s*(?:[#;].*)?$/;
const ENTRY = /^\s*([a-z][a-z\d-]*)\s*(?:=(.*[^\\]|))?$/i;
const NOTHING = /^\s*(?:[#;].*)?$/;
const OFF = wordSet('false no off 0');

/** Those that can be set from outside are, so hooks never run by themselves: no file-system monitor, no hooks, no pager, and no bare repository. */
const quietSettings = () => [
  ['core.fsmonitor', 'false'],
  ['core.hooksPath', '/dev/null'],
  ['safe.bareRepository', 'explicit'],
  // Keys that were committed read as "Binary files differ".
  ['core.attributesFile', join(platform().app.paths.root, 'resources', 'git-attributes')],
];

/** Undefined when there is no such file, and null when it cannot be read. */
function textOf(file: string): string | null | undefined {
  if (!isThere(file)) return undefined;
  try {
    return readFileSync(file, 'utf8');
  } catch {
    return null;
  }
}

function isThere(path: string): boolean {
  return statSync(path, { throwIfNoEntry: false }) !== undefined;
}

/** The path that such a file holds, as git takes it: all of the one line, also a blank at its end. */
function pointer(text: string | null | undefined, lead: string): string | null {
  const [, path = ''] = new RegExp(`^${lead}(\\S[^\\n]*)\\n?$`).exec(text ?? '') ?? [];
  return path && path === path.trim() ? path : null;
}

/** Where a work tree's settings lie: in its ".git", or where that file or its "commondir" points. Null when unsure. */
function settingsFolders(root: string): string[] | null {
  const entry = join(root, '.git');
  const isFile = statSync(entry, { throwIfNoEntry: false })?.isFile();
  const linked = isFile ? pointer(textOf(entry), 'gitdir: ') : entry;
  if (!linked) return null;
  const own = resolve(root, linked);
  const common = textOf(join(own, 'commondir'));
  if (common === undefined) return [own];
  const shared = pointer(common, '');
  return shared === null ? null : [own, resolve(own, shared)];
}

/** Settings of which every line is known to be harmless. */
function isHarmless(file: string, root: string): boolean {
  const text = textOf(file);
  if (!text) return text !== null;
  let section = '';
  return text.split(/\r?\n/).every((line) => {
    const header = HEADER.exec(line)?.[1]?.toLowerCase();
    if (header) return HARMLESS.has((section = header));
    if (NOTHING.test(line)) return true;
    const [, key = '', value = ''] = ENTRY.exec(line) ?? [];
    const name = `${section}.${key.toLowerCase()}`;
    if (name === 'core.fsmonitor') return OFF.has(value.trim().toLowerCase());
    // A submodule's settings lie in the repository around it, and point back.
    if (name === 'core.worktree') return resolve(dirname(file), value.trim()) === resolve(root);
    return key !== '' && HARMLESS.get(section)?.test(key) === true;
  });
}

/** Also those further up: git passes by a ".git" that it cannot use. */
function repositoriesAround(folder: string): string[] {
  const above = dirname(folder) === folder ? [] : repositoriesAround(dirname(folder));
  return isThere(join(folder, '.git')) ? [folder, ...above] : above;
}

/** Whether it could start a program of its own when it is read. A look goes on into the repositories that lie in it. */
function runsPrograms(root: string): boolean {
  const folders = settingsFolders(root);
  const files = folders?.flatMap((folder) => [join(folder, 'config'), join(folder, 'config.worktree')]);
  if (!files?.every((file) => isHarmless(file, root))) return true;
  const inner = repositoriesWithin(join(folders?.[0] ?? '', 'index'));
  return inner?.some((name) => isThere(join(root, name, '.git')) && runsPrograms(join(root, name))) ?? true;
}

/** Where a repository's settings say that another copy of it lies. Empty where they do not, or send it on elsewhere. */
export function addressOfRemote(root: string, remote: string): string {
  const texts = settingsFolders(root)?.map((folder) => textOf(join(folder, 'config')) ?? '') ?? [];
  const sections = texts.join('\n').split(/^\s*(?=\[)/m);
  if (sections.some((section) => /^\[url\b/i.test(section))) return '';
  const own = sections.filter((section) => section.startsWith(`[remote "${remote}"]`)).join('\n');
  const addresses = [/^\s*pushurl\s*=\s*(\S+)/im, /^\s*url\s*=\s*(\S+)/im].map((form) => form.exec(own)?.[1]);
  return addresses.find(Boolean) ?? '';
}

export interface Repository {
  root: string;
  runsPrograms: boolean;
}

/** The repository that git finds from a folder; null for none. */
export function repositoryAround(folder: string): Repository | null {
  const found = repositoriesAround(resolve(folder));
  return found[0] === undefined ? null : { root: found[0], runsPrograms: found.some(runsPrograms) };
}

/** Keeps git from the programs that a switch turns off. */
export function quietGit(): Record<string, string> {
  const quiet = quietSettings();
  const settings = quiet.flatMap(([key = '', value = ''], at) => [
    [`GIT_CONFIG_KEY_${at}`, key],
    [`GIT_CONFIG_VALUE_${at}`, value],
  ]);
  return {
    ...Object.fromEntries(settings),
    GIT_CONFIG_COUNT: String(quiet.length),
    GIT_NO_LAZY_FETCH: '1',
    GIT_OPTIONAL_LOCKS: '0',
    GIT_PAGER: 'cat',
    GIT_TERMINAL_PROMPT: '0',
  };
}
