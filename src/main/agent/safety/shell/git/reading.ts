// Whether a call of git only reads: what is known of its commands, and whether the repository would let it.
import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import { splitWords } from '../../../../../shared/text/strings.ts';
import { isInside } from '../../../../core/files/inside-folder.ts';
import { repositoryAround } from './repository.ts';
import { isFolder } from '../../../../core/store/file-facts.ts';
import { type Given, optionTable, takeApart } from '../programs/options.ts';
import { mayLookAt } from '../places.ts';
import type { Place, Word } from '../words.ts';

/** Of the commands that show the work tree and its past. Not --output, --ext-diff, --no-index or --remerge-diff. */
const LOOKING = optionTable(`
  -0123456789bABcCdeEFiklmMnopPqrstuUvwz -S= -G= -L= --all --branches --tags --remotes --oneline --graph --decorate
  --stat --shortstat --numstat --summary --name-only --name-status --dirstat --author= --committer= --since= --until=
  --after= --before= --grep= --format= --pretty --date= --patch --no-patch --reverse --merges --no-merges --first-parent
  --follow --abbrev --abbrev-commit --max-count= --skip= --cached --staged --word-diff --color --no-color --color-words
  --unified= --no-renames --find-renames --diff-filter= --ignore-all-space --ignore-space-change --ignore-case --check
  --exit-code --quiet --no-ext-diff --no-textconv --left-right --count --short --branch --porcelain --show-stash
  --ahead-behind --untracked-files --ignored --long --verbose --others --exclude-standard --deleted --modified
  --show-toplevel --show-prefix --abbrev-ref --verify --is-inside-work-tree --git-dir --symbolic-full-name --numbered
  --email --contains= --always --dirty --exact-match --line-number --files-with-matches --word-regexp --fixed-strings
  --extended-regexp --perl-regexp --full-name --graph --no-color-moved   --no-decorate
  --topo-order --date-order --name-rev --points-at= --merged --no-merged --count --sort= --no-patch --show-signature
  --pickaxe-regex --pickaxe-all --word-diff-regex= --stat-width= --relative --no-relative --boundary --cherry-pick
  --cherry-mark --ignore-blank-lines --inter-hunk-context= --function-context --minimal --patience --histogram
  --no-abbrev --no-pager --no-index-cache --human-readable --object-hash --min-parents= --max-parents= --heads --symbolic
  --local-env-vars --is-bare-repository --show-cdup --absolute-git-dir --column --no-column --no-renames --renames
  --directory --error-unmatch --stage --recurse-submodules --ignore-submodules --max-depth= --show-function --break
  --heading --only-matching --files-without-match --invert-match --no-messages --all-match --and --or --not
  --root --show-name --show-number --incremental --line-porcelain --minimal`);
const LOOKS = splitWords(`
  status log diff show blame grep rev-parse ls-files rev-list merge-base describe shortlog show-ref ls-tree cat-file
  whatchanged cherry name-rev count-objects check-ignore diff-tree for-each-ref range-diff var`);
/** There it names a file, and prints each line of it that is no commit. */
const BLAMES_BY_FILE = /^-S/;
/** Without a repository these compare, or search, any folder. */
const ANYWHERE = /^(?:diff|grep)$/;

/** Of the commands that list what they else make, change or delete. Any other option means that they do. */
const LISTING = optionTable(`
  -0123456789arvlqinszp --all --remotes --list --show-current --verbose --color --no-color --ignore-case --column
  --no-column --sort= --format= --abbrev --no-abbrev --merged --no-merged --contains --no-contains --points-at --date=
  --max-count= --oneline --stat --patch --name-only --name-status --numstat --include-untracked --porcelain --recursive
  --cached --push --get --get-all --get-regexp --get-urlmatch --show-origin --show-scope --null --global --local --system
  --worktree --type= --heads --tags --refs --symref --quiet`);

interface Asked {
  /** What follows the command, past the options and how many are to be shown. */
  names: readonly string[];
  has(options: RegExp): boolean;
}

/** Given a name, these make one of that name, unless the name says which to list. */
const NAMES_WHICH = /^(?:-l|--list|--(?:no-)?(?:merged|contains)|--points-at)$/;
const listsNames = ({ names, has }: Asked) => names.length === 0 || has(NAMES_WHICH);
/** Of these, the first word says what is done. With "-" for none they list. */
const onlyAs = (written: string) => {
  const known = splitWords(written);
  return ({ names: [name = '-'] }: Asked) => known.includes(name);
};

/** Commands that also change something, and whether they do not when they are called so. */
const MAY_LIST = new Map<string, (asked: Asked) => boolean>([
  ['branch', listsNames],
  ['tag', (asked) => listsNames(asked) || asked.has(/^-n$/)],
  ['remote', onlyAs('- show get-url')],
  ['stash', onlyAs('list show')],
  ['worktree', onlyAs('list')],
  ['reflog', onlyAs('- show exists list')],
  ['notes', onlyAs('- list show')],
  ['bisect', onlyAs('log')],
  ['submodule', onlyAs('- status summary')],
  ['lfs', onlyAs('ls-files status env version locks')],
  ['ls-remote', onlyAs('- origin upstream')],
  [
    'config',
    ({ names, has }) =>
      has(/^-l$|^--(?:list|get)/) ||
      names[0] === 'list' ||
      (names[0] === 'get' ? names.length === 2 : names.length === 1 && names[0]?.includes('.') === true),
  ],
]);

function askedIn({ operands, options }: Given): Asked {
  const names = operands.flatMap(({ text }) => (/^\d+$/.test(text) ? [] : text));
  return { names, has: (known) => options.some(({ name }) => known.test(name)) };
}

/** Others that only read when they are called so. */
const ONLY_READS_AS = new Map<string, RegExp>([
  // With "-n" it only says what it would delete.
  ['clean', /^(?=(?:.* )?(?:-[ndxX]*n[ndxX]*|--dry-run)(?: |$))(?:(?:-[ndxX]+|--dry-run)(?: |$))+$/],
  ['version', /^$/],
  ['help', /^[\w-]*$/],
]);
/** A new branch or mark loses nothing, and the way back is to switch again, or to delete it. What is fetched changes no file. */
const BRANCHES =
  /^(?:(?:switch -c|checkout -b|branch|tag) (?!-)[\w./-]+|fetch(?: (?:--all|--tags|--prune|-[apqtv]+|origin|upstream))*)$/;

/** Outside the repository git compares any two places, and so it does where it finds none. */
function staysInside({ operands }: Given, folder: string, root: string): boolean {
  const texts = operands.map(({ text }) => text);
  const paths = texts.map((text) => resolve(folder, text));
  if (paths.length > 1 && paths.every((path) => existsSync(path)) && paths.some(isFolder)) return false;
  const place = { folder, windows: false };
  const named = texts.flatMap((text) => [text, text.replace(/^[^:]*:/, '')]);
  return paths.every((path) => isInside(root, path)) && named.every((text) => mayLookAt({ text }, place));
}

/** Past the options that say where git works and that it pages nothing. */
function withoutLead(
  given: readonly Word[],
  place: Place,
): { folder: string; words: readonly Word[] } | null {
  const [option, to, ...rest] = given;
  if (/^(?:--no-pager|-P)$/.test(option?.text ?? '')) return withoutLead(given.slice(1), place);
  if (option?.text !== '-C') return { folder: place.folder, words: given };
  return to && mayLookAt(to, place)
    ? withoutLead(rest, { ...place, folder: resolve(place.folder, to.text) })
    : null;
}

/** Where git works, and the words behind the options that say so. */
export const gitPlace = (given: readonly Word[], place: Place) =>
  withoutLead(given, place) ?? { folder: '', words: [] };

export const gitWords = (given: readonly Word[], place: Place) => gitPlace(given, place).words;

/** Whether it only makes a branch, where git runs nothing by itself. */
export function gitBranches(given: readonly Word[], place: Place): boolean {
  const { folder, words } = gitPlace(given, place);
  const isPlain = words.every(({ unknown, found }) => !unknown && !found);
  const repository =
    isPlain && BRANCHES.test(words.map(({ text }) => text).join(' ')) && repositoryAround(folder);
  return repository ? !repository.runsPrograms : false;
}

export function gitReads(given: readonly Word[], place: Place): boolean {
  const { folder, words } = gitPlace(given, place);
  const [command, ...args] = words;
  if (!command || args.some(({ unknown, found }) => unknown || found)) return false;
  if (command.text === '--version') return args.length === 0;
  const repository = repositoryAround(folder);
  if (repository?.runsPrograms || (!repository && ANYWHERE.test(command.text))) return false;
  const readsAs = ONLY_READS_AS.get(command.text);
  if (readsAs) return readsAs.test(args.map(({ text }) => text).join(' '));
  const mayList = MAY_LIST.get(command.text);
  const listing = mayList && takeApart(args, LISTING);
  if (mayList) return listing ? mayList(askedIn(listing)) : false;

  const call = LOOKS.includes(command.text) ? takeApart(args, LOOKING) : null;
  // "-L1,5:file" prints lines of a file.
  const lines = call?.options.flatMap(({ name, value }) =>
    name === '-L' ? (value?.text.split(':').slice(1) ?? []) : [],
  );
  if (!lines?.every((text) => mayLookAt({ text }, { folder, windows: false }))) return false;
  if (command.text === 'blame' && call?.options.some(({ name }) => BLAMES_BY_FILE.test(name))) return false;
  return call !== null && staysInside(call, folder, repository?.root ?? folder);
}
