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
  -0123456789bABcCdEFiklmMnopPqrstuUvwz -S= -G= -L= -e= --all --branches --tags --remotes --oneline --graph --decorate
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

/** Commands that also change something, and how they are called when they do not. */
const ONLY_READS_AS = new Map<string, RegExp>([
  [
    'branch',
    /^(?:(?:-[arvlqi]+|--(?:all|remotes|list|show-current|verbose|no-color|color|ignore-case|column|no-column|(?:sort|format|color|abbrev)=\S+|(?:no-)?merged|(?:no-)?contains|points-at))(?: (?!-)\S+(?=(?: |$)))?(?: |$))*$/,
  ],
  ['remote', /^(?:-v|--verbose|(?:show|get-url)(?: --(?:push|all))?(?: [\w.-]+)?)?$/],
  [
    'tag',
    /^(?:(?:-l|--list|-n\d*|--(?:sort|format)=\S+|--(?:no-)?(?:merged|contains)(?: \w+)?)(?: (?!-)\S+)?(?: |$))*$/,
  ],
  [
    'stash',
    /^(?:list|show)(?: (?:-[pu]|--(?:patch|stat|name-only|name-status|numstat|include-untracked)|stash@\{\d+\}|\d+))*$/,
  ],
  ['worktree', /^list(?: --porcelain| -v)?$/],
  ['reflog', /^(?:show|exists)?(?: (?!-)[\w@{}./-]+)*(?: (?:-n ?\d+|-\d+|--date=\w+))*$/],
  [
    'config',
    /^(?:--(?:global|local|system) )?(?:-l|--list|list|(?:--get(?:-all)? |get )?[\w-]+\.[\w.-]+)(?: --(?:show-origin|name-only))*$/,
  ],
  // With "-n" it only says what it would delete.
  ['clean', /^(?=(?:.* )?(?:-[ndxX]*n[ndxX]*|--dry-run)(?: |$))(?:(?:-[ndxX]+|--dry-run)(?: |$))+$/],
  ['submodule', /^(?:status|summary)?(?: --recursive)?$/],
  ['lfs', /^(?:ls-files|status|env|version|locks)$/],
  ['ls-remote', /^(?:--(?:heads|tags|refs|symref|quiet) )*(?:origin|upstream)?$/],
  ['version', /^$/],
  ['help', /^[\w-]*$/],
]);
/** A new branch loses nothing, and the way back is to switch again. */
const BRANCHES = /^(?:switch -c|checkout -b|branch) [\w./-]+$/;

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

/** The words behind the options that say where git works. */
export const gitWords = (given: readonly Word[], place: Place) => withoutLead(given, place)?.words ?? [];

/** Whether it only makes a branch, where git runs nothing by itself. */
export function gitBranches(given: readonly Word[], place: Place): boolean {
  const { folder, words } = withoutLead(given, place) ?? { folder: '', words: [] };
  const isPlain = words.every(({ unknown, found }) => !unknown && !found);
  const repository =
    isPlain && BRANCHES.test(words.map(({ text }) => text).join(' ')) && repositoryAround(folder);
  return repository ? !repository.runsPrograms : false;
}

export function gitReads(given: readonly Word[], place: Place): boolean {
  const { folder, words } = withoutLead(given, place) ?? { folder: '', words: [] };
  const [command, ...args] = words;
  if (!command || args.some(({ unknown, found }) => unknown || found)) return false;
  if (command.text === '--version') return args.length === 0;
  const repository = repositoryAround(folder);
  if (repository?.runsPrograms || (!repository && ANYWHERE.test(command.text))) return false;
  const readsAs = ONLY_READS_AS.get(command.text);
  if (readsAs) return readsAs.test(args.map(({ text }) => text).join(' '));

  const call = LOOKS.includes(command.text) ? takeApart(args, LOOKING) : null;
  // "-L1,5:file" prints lines of a file.
  const lines = call?.options.flatMap(({ name, value }) =>
    name === '-L' ? (value?.text.split(':').slice(1) ?? []) : [],
  );
  if (!lines?.every((text) => mayLookAt({ text }, { folder, windows: false }))) return false;
  if (command.text === 'blame' && call?.options.some(({ name }) => BLAMES_BY_FILE.test(name))) return false;
  return call !== null && staysInside(call, folder, repository?.root ?? folder);
}
