// The commands with which Windows' shells change files, by their parameters. What else they are given could change anything.
import { dirname, extname, join } from 'node:path';
import { splitWords } from '../../../../../shared/text/strings.ts';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { isElsewhere } from '../places.ts';
import { isRegistryKey } from '../registry.ts';
import type { Word } from '../words.ts';
import { type Call, pathsOf } from './call.ts';
import { mirrorOf } from './deeds.ts';

/** One argument, which in PowerShell can be a list. */
export interface CmdletArgument {
  /** In lower case, without its dash or slash. */
  parameter?: string;
  values?: readonly Word[];
}

type Kind = 'copy' | 'move' | 'rename' | 'delete' | 'write' | 'add' | 'new' | 'folder';

const COMMANDS: ReadonlyMap<string, Kind> = new Map(
  Object.entries({
    copy: 'copy-item cpi copy cp xcopy robocopy',
    move: 'move-item mi move mv',
    rename: 'rename-item rni ren rename',
    delete: 'remove-item ri del erase rm rmdir rd',
    write: 'set-content out-file clear-content clc tee-object tee export-csv epcsv export-clixml',
    add: 'add-content ac',
    new: 'new-item ni',
    folder: 'mkdir md',
  } satisfies Record<Kind, string>).flatMap(([kind, names]) =>
    splitWords(names).map((name) => [name, kind as Kind] as const),
  ),
);

const NAMES_PLACE = wordSet('path literalpath lp pspath filepath');
const NAMES_TARGET = wordSet('destination newname');
const TAKES_VALUE = wordSet(`
  value encoding itemtype type name inputobject width filter include exclude stream erroraction ea delimiter depth usequotes`);
const CHANGES_NOTHING = wordSet(`
  recurse r force passthru notypeinformation useculture nonewline noclobber append confirm verbose y s q f e i a h v container np nfl ndl njh njs`);
/** PowerShell also has drives for variables, certificates and more. */
const OTHER_DRIVE = /^\w{2,}:|::/;

interface Sorted {
  places: Word[];
  targets: Word[];
  others: Word[][];
  named: Map<string, readonly Word[]>;
  isKnown: boolean;
}

function sort(given: readonly CmdletArgument[]): Sorted {
  const sorted: Sorted = { places: [], targets: [], others: [], named: new Map(), isKnown: true };
  const rest = [...given];
  for (let argument = rest.shift(); argument; argument = rest.shift()) {
    const { parameter, values } = argument;
    if (parameter === undefined) {
      sorted.others.push([...(values ?? [])]);
      continue;
    }
    const takes = [NAMES_PLACE, NAMES_TARGET, TAKES_VALUE].some((names) => names.has(parameter));
    const value =
      values ?? (takes && rest[0]?.parameter === undefined ? rest.shift()?.values : undefined) ?? [];
    if (NAMES_PLACE.has(parameter)) sorted.places.push(...value);
    else if (NAMES_TARGET.has(parameter)) sorted.targets.push(...value);
    else if (!takes && !CHANGES_NOTHING.has(parameter)) sorted.isKnown = false;
    sorted.named.set(parameter, value);
  }
  return sorted;
}

const ACTIONS = { copy: 'write', move: 'move', rename: 'move', delete: 'delete' } as const;

/** False for a command that is none of these. `piped` is what comes down the pipe. */
export function changesWindowsFiles(
  call: Omit<Call, 'given'>,
  given: readonly CmdletArgument[],
  piped: readonly Word[] | null,
): boolean {
  const kind = COMMANDS.get(call.name);
  if (!kind) return false;
  const { acts, place } = call;
  const via = call.via ?? call.name;
  const { places, targets, others, named, isKnown } = sort(given);
  // "/L" only lists what it would do.
  if (call.name === 'robocopy' && named.has('l')) return true;
  const [source, copy] = others.map(([word]) => word);
  const mirrors = call.name === 'robocopy' && (named.has('mir') || named.has('purge'));
  const mirror = mirrors && source && copy ? mirrorOf(source, copy, place) : null;
  if (mirror) acts.note({ kind: 'does', ...mirror });
  else if (!isKnown) acts.unknown(call.name);
  if (places.length === 0)
    places.push(...(others.shift() ?? (kind === 'write' || kind === 'add' ? [] : (piped ?? []))));
  const takesTarget = kind === 'copy' || kind === 'move' || kind === 'rename';
  if (takesTarget && targets.length === 0) targets.push(...(others.shift() ?? []));
  const action = kind in ACTIONS ? ACTIONS[kind as keyof typeof ACTIONS] : 'write';
  const all = [...places, ...targets];
  if (all.some(({ text }) => isRegistryKey(text))) {
    acts.note({ kind: 'does', text: "change the computer's settings" });
    return true;
  }
  // "folder/." may stand for what lies in it, which could replace what is there.
  if (all.some(({ text }) => /[\\/]\.{1,2}[\\/]*$/.test(text))) acts.unknown(call.name);
  const isFile = all.every(({ text }) => !OTHER_DRIVE.test(text) && !isElsewhere(text));
  if (
    !isFile ||
    (others.length > 0 && kind !== 'write' && kind !== 'add' && kind !== 'delete' && kind !== 'folder')
  )
    acts.unknown(call.name);
  // The command prompt deletes and makes several, each a word of its own.
  if (kind === 'delete' || kind === 'folder') places.push(...others.flat());
  const paths = places.map((word) => pathsOf(word, place));
  // By the time that it runs a pattern may fit more, and none of that comes back.
  if (kind === 'delete' && places.some(({ text }) => /[*?]/.test(text))) paths.push(null);
  if (!isFile || places.length === 0 || paths.includes(null)) {
    acts.untold(action, via);
    return true;
  }
  const from = paths.flatMap((each) => each ?? []);
  const isMany = places.some(({ found }) => found && !found.flat);
  act(call, kind, { from, targets, named, via, isMany });
  return true;
}

interface Changing {
  from: readonly string[];
  targets: readonly Word[];
  named: Sorted['named'];
  via: string;
  isMany: boolean;
}

function act({ acts, place }: Omit<Call, 'given'>, kind: Kind, changing: Changing): void {
  const { from, targets, named, via, isMany } = changing;
  const [target, ...more] = targets;
  switch (kind) {
    case 'delete':
      for (const path of from) acts.delete(path, via);
      return;
    case 'folder':
      for (const path of from) acts.folder(path);
      return;
    case 'write':
    case 'add': {
      const edits = kind === 'add' || named.has('append');
      for (const path of from) acts.write(path, via, { edits });
      return;
    }
    case 'new': {
      const name = named.get('name')?.[0];
      const type = named.get('itemtype') ?? named.get('type') ?? [];
      const isFolder = /^(?:directory|container)$/i.test(type[0]?.text ?? '');
      if (name?.unknown || (type.length > 0 && !/^(?:directory|container|file)$/i.test(type[0]?.text ?? '')))
        return acts.unknown(via);
      for (const path of from.map((each) => (name ? join(each, name.text) : each))) {
        if (isFolder) acts.folder(path);
        // With -Force it empties the file that is there.
        else if (named.has('force')) acts.write(path, via);
        else acts.create(path, via);
      }
      return;
    }
    case 'rename': {
      const [path] = from;
      if (!path || !target || more.length > 0) return acts.untold('move', via);
      // It replaces nothing, and keeps each file in its folder.
      if (target.unknown || target.found || isMany || from.length > 1) {
        const ending = target.ending ?? (target.unknown || target.found ? undefined : extname(target.text));
        for (const each of from) acts.rename(each, ending, via);
        return;
      }
      return acts.move([path], join(dirname(path), target.text), { via });
    }
    default: {
      const [to, ...others] = (target && pathsOf(target, place)) ?? [];
      const action = ACTIONS[kind];
      if (!to || more.length > 0 || others.length > 0) return acts.untold(action, via);
      // Files of several folders can have one name.
      if (isMany) acts.unknown(via);
      acts[kind](from, to, { via, asContent: /^(?:robocopy|xcopy)$/.test(via) });
    }
  }
}
