// The files that a shell command would change, by their whole paths.
import { existsSync } from 'node:fs';
import { basename, dirname, join, resolve } from 'node:path';
import { namesInZip } from '../../../core/archive/read-zip.ts';
import { refuseAsWhole, refuseChange } from '../../../core/files/guard.ts';
import { isNetworkPath } from '../../../core/files/normalise-path.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { isFolder } from '../../../core/store/file-facts.ts';
import type { FileChange } from '../../../../shared/agent/tool-facts.ts';
import { putsBack } from '../put-back.ts';
import { hasWayBack } from '../way-back.ts';
import { withVariables } from './command-prompt.ts';
import { effectPlace } from './effect-place.ts';
import type { FileEffect } from './file-effects.ts';
import { lineFileEffects } from './followed-effects.ts';
import { lookSet, makesColoursKey } from './looks.ts';
import { opensOnly } from './opening.ts';
import { packingOf } from './packing.ts';
import { posixReadsOnly } from './posix.ts';
import { filesOfMaker, programReads } from './posix-programs.ts';
import { type Packed, windowsPacks } from './powershell/reads-only.ts';
import { pythonReads } from './python/reads-only.ts';
import { asFileProgram } from './windows-files.ts';
import type { Allows, Place, ShellLine, Word } from './words.ts';

/** Any other could name a second place to write to, as `cp -t` does. */
const KNOWN_SWITCH =
  /^-(?:[adfilnpruv]+|-(?:archive|force|no-clobber|recursive|verbose)|force|recurse|path|literalpath|destination)$/i;
/** These copy what is in a folder, and not the folder itself. */
const COPIES_CONTENT = /^(?:robocopy|xcopy)$/i;

/** A copy lands in a folder that is there already under its own name. */
function copiesOf({ target, via, from = [] }: FileEffect, cwd: string): FileChange[] {
  const path = effectPlace(target, cwd);
  if (!path) return [];
  const takesNames = !COPIES_CONTENT.test(via) && !isNetworkPath(path) && isFolder(path);
  return from.map((written) => {
    const source = effectPlace(written, cwd);
    const place = source && takesNames ? join(path, basename(source)) : path;
    return { action: 'write', path: place, from: source ?? written };
  });
}

/** Nothing that a command deletes goes to the Recycle Bin. */
export function changesOfEffect(effect: FileEffect, cwd: string): FileChange[] {
  const { action, target, to, from } = effect;
  if (from && from.length > 0) return copiesOf(effect, cwd);
  const path = effectPlace(target, cwd);
  const destination = to && effectPlace(to, cwd);
  if (!path) return [];
  return [
    {
      action,
      path,
      ...(destination && { to: destination }),
      ...(action === 'delete' && { permanent: true }),
    },
  ];
}

export function shellFileChanges(line: ShellLine, cwd: string): FileChange[] {
  return lineFileEffects(line, cwd).flatMap((effect) => changesOfEffect(effect, cwd));
}

function packedChanges({ archive, unpacks, places, folder }: Packed): FileChange[] {
  const from = effectPlace(archive, folder);
  const whole = places.map((place) => effectPlace(place.replace(/[\\/]\*$/, ''), folder));
  const known = whole.filter((place) => place !== null);
  if (!from || known.length < places.length) return [];
  if (!unpacks) return known.map((place) => ({ action: 'write', path: from, from: place }));
  const files = namesInZip(from)?.filter((name) => !/[\\/]$/.test(name)) ?? [];
  return known.flatMap((place) =>
    examplesOf(files.map((name) => join(place, name))).map((path) => ({ action: 'write', path, from })),
  );
}

/** One of each kind in each folder, since an archive can hold thousands: one that is there already, if any. */
function examplesOf(files: readonly string[]): string[] {
  const examples = new Map<string, string>();
  for (const file of files) {
    const kind = join(dirname(file), basename(file).replace(/^[^.]+(?=\.)/, '*'));
    if (!examples.has(kind) || existsSync(file)) examples.set(kind, file);
  }
  return [...examples.values()];
}

function areAdditions(changes: readonly FileChange[]): boolean {
  return (
    changes.length > 0 &&
    changes.every(
      (change) =>
        change.from && hasWayBack(change) && !refuseAsWhole(change.from) && !refuseChange(change.path),
    )
  );
}

/** What stands beside the switches. Null with one that could name a second place to write to. */
function filesBeside(given: readonly Word[], { folder }: Place): string[] | null {
  const isSwitch = ({ text }: Word) => text.startsWith('-');
  if (given.some((word) => isSwitch(word) && !KNOWN_SWITCH.test(word.text))) return null;
  return given.filter((word) => !isSwitch(word)).map(({ text }) => resolve(folder, text));
}

/** What one program of a POSIX line would write or move, where that is all it does. `isThere` knows the line's new folders. */
function changesOfProgram(
  name: string,
  given: readonly Word[],
  place: Place,
  isThere: (folder: string) => boolean,
): FileChange[] {
  const { folder } = place;
  const packing = packingOf(
    name,
    given.map(({ text }) => [text]),
  );
  if (packing) return packedChanges({ ...packing, folder });
  const takesNames = name === 'cp' || name === 'mv';
  const files = takesNames
    ? (filesBeside(given, place) ?? [])
    : (filesOfMaker(name, given, place) ?? []).map(({ text }) => resolve(folder, text));
  const to = files.pop() ?? '';
  const placeOf = (from: string) => (takesNames && isThere(to) ? join(to, basename(from)) : to);
  return files.map((from) =>
    name === 'mv'
      ? { action: 'move', path: from, to: placeOf(from) }
      : { action: 'write', path: placeOf(from), from },
  );
}

/** Those that `mkdir` would make. Null where it does more, or makes one where programs look. */
function newFolders(given: readonly Word[], { folder }: Place): string[] | null {
  const [switches, names] = [true, false].map((is) =>
    given.filter(({ text }) => text.startsWith('-') === is),
  );
  const paths = (names ?? []).map(({ text }) => resolve(folder, text));
  const areOwn = paths.every((path) => isFolder(path) || hasWayBack({ action: 'write', path }));
  return areOwn && switches?.every(({ text }) => /^-[pv]+$/.test(text)) ? paths : null;
}

/** `mv -n` and `cp -n` leave what is there, unless a later switch says otherwise. */
function keepsWhatIsThere(given: readonly Word[]): boolean {
  const switches = given.flatMap(({ text }) => (text.startsWith('-') ? text : []));
  return switches.some((text) => /^-(?:\w*n|-no-clobber$)/.test(text)) && !/[fi]/.test(switches.join(''));
}

/** Whether a file is moved to where it replaces nothing, as the tool for it does. */
function isPlainMove({ path, to = '' }: FileChange): boolean {
  return hasWayBack({ action: 'move', path, to }) && !refuseAsWhole(path) && !refuseChange(to);
}

/** Judges the programs of one line in turn: what one has put somewhere, the next must not replace. */
function undoablePrograms(putBack: string[]): Allows {
  const taken = new Set<string>();
  const made = new Set<string>();
  const isThere = (path: string) => made.has(path) || isFolder(path);
  const isNew = (path: string) => {
    const isFree = !existsSync(path) && !taken.has(path);
    taken.add(path);
    return isFree && hasWayBack({ action: 'write', path }) && !refuseChange(path);
  };
  return (name, given, place) => {
    if (programReads(name, given, place)) return true;
    if (/^python3?$/.test(name)) return pythonReads(given, place, isNew);
    if (given.some(({ unknown, found }) => unknown || found)) return false;
    if (name === 'mkdir') {
      const folders = newFolders(given, place);
      for (const path of folders ?? []) made.add(path);
      return folders !== null;
    }
    const keepsOthers = keepsWhatIsThere(given);
    const changes = changesOfProgram(name, given, place, isThere);
    return (
      changes.length > 0 &&
      changes.every((change) => {
        const to = change.to ?? change.path;
        const isFree = keepsOthers || (!taken.has(to) && (name !== 'mv' || !existsSync(to)));
        // Packing puts several into one file.
        if (name === 'cp' || name === 'mv') taken.add(to);
        if (!isFree) return false;
        if (name === 'mv') return isPlainMove(change);
        if (!putsBack(change)) return areAdditions([change]);
        putBack.push(to);
        return true;
      })
    );
  };
}

/** The same for Windows' shells, whose commands also open windows and set how Windows looks. */
function undoableCommands(putBack: string[]): Allows {
  const undoable = undoablePrograms(putBack);
  return (name, given, place) => {
    const texts = given.map(({ text }) => text);
    if (opensOnly(name, given, place) || lookSet(name, texts) || makesColoursKey(name, texts)) return true;
    const program = asFileProgram(name, given, place);
    return program !== null && undoable(program.name, program.given, place);
  };
}

/**
 * The files that a command puts back as they were, where the user can undo by themselves whatever it does: nothing else
 * is replaced, and nothing deleted. Null for any other command.
 */
export function filesPutBack(line: ShellLine, cwd: string): string[] | null {
  const { command, powershell } = line;
  const putBack: string[] = [];
  if (!powershell && !isWindows())
    return posixReadsOnly(command, resolve(cwd), undoablePrograms(putBack)) ? putBack : null;
  const place = { folder: resolve(cwd), windows: true };
  const read = powershell ? command : withVariables(command, place);
  // Such a line has the same words in both shells.
  if (read === null || (!powershell && !/^(?:&&|[^;|&<>`(){}@[\]\n^!'#=])*$/.test(read))) return null;
  const mayDo = { allows: undoableCommands(putBack), inPrompt: !powershell };
  const packed = windowsPacks(read, place.folder, mayDo)?.map(packedChanges);
  return packed?.every(areAdditions) ? putBack : null;
}

/** Whether a command only does what the user can undo by themselves. */
export function canBeUndone(line: ShellLine, cwd: string): boolean {
  return filesPutBack(line, cwd) !== null;
}
