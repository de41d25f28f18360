// What a command line does besides looking, in the order in which it does so. Whoever reads a line writes it down here, and
// every question about a command is answered from this list: whether it only reads, what it changes, whether there is a way
// back, and what a card says of it.
import { existsSync } from 'node:fs';
import { basename, dirname, join, resolve } from 'node:path';
import type { StepPhrase } from '../../../../shared/agent/step-texts.ts';
import type { FileChange } from '../../../../shared/agent/tool-facts.ts';
import { refuseAsWhole, refuseChange } from '../../../core/files/guard.ts';
import { isNetworkPath } from '../../../core/files/normalise-path.ts';
import { isFolder } from '../../../core/store/file-facts.ts';
import { putsBack } from '../put-back.ts';
import { hasWayBack } from '../way-back.ts';

export type Act =
  | FileAct
  /** It changes a file of which nobody can tell beforehand which one it is. */
  | { kind: 'untold'; action: FileChange['action']; via: string }
  | { kind: 'folder'; path: string }
  /** The user can undo it in a moment: a window that opens, or how Windows looks. */
  | { kind: 'light' }
  /** Something else that is known, in the program's own words. */
  | ({ kind: 'does' } & StepPhrase)
  /** A task of the project in the folder, such as its tests. `runs` is what the project's own file says of it. */
  | { kind: 'project'; task: string; runs?: string }
  /** `program` is what a person would know it by, and `path` where it lies, if that can be told. */
  | {
      kind: 'unknown';
      what: string;
      program?: string;
      path?: string;
      /** By its shape it does no more than look, and whoever reads the line can tell whether it does. */
      isReadable?: true;
    };

export interface FileAct {
  kind: 'file';
  change: FileChange;
  /** How: the redirect, the method or the program. */
  via: string;
  /** Only some of what lies there, which is found when the line runs: by these names, or by something else. */
  part?: readonly string[];
  /** Something is lost that no copy made beforehand would hold, such as a file that the line itself moved there. */
  loses?: boolean;
}

type Wrote = (path: string) => boolean;

/** Whether the user can undo an act by themselves. `wrote` says which files may be changed: those are copied aside first. */
export function canBeUndone(act: Act, wrote?: Wrote): boolean {
  if (act.kind === 'light') return true;
  if (act.kind === 'folder')
    return hasWayBack({ action: 'write', path: act.path }) && !refuseChange(act.path);
  if (act.kind !== 'file' || act.loses) return false;
  const { change } = act;
  const { action, path, to, from } = change;
  if (putsBack(change)) return true;
  const source = action === 'write' ? from : path;
  return (
    hasWayBack(change, wrote) && (source === undefined || !refuseAsWhole(source)) && !refuseChange(to ?? path)
  );
}

/** Whether only strange words speak against it that a command does nothing but look. */
export const isStrange = (act: Act): boolean => act.kind === 'unknown' && act.isReadable === true;

/** The same of a command that may also do what the user can undo. */
export const mayOnlyLook = (acts: readonly Act[], wrote?: Wrote): boolean =>
  acts.every((act) => isStrange(act) || canBeUndone(act, wrote));

export type Shell = 'posix' | 'powershell' | 'prompt';

interface Transfer {
  via: string;
  /** What is there already stays as it is. */
  keeps?: boolean;
  /** What is in a folder is copied, and not the folder itself. */
  asContent?: boolean;
}

/** The acts of one line, and what they make of the disk: the next command finds what the last one has put there. */
export class Acts {
  readonly list: Act[] = [];
  /** All that a shell is given, each line before those that it hands to another one; without comments, which may lie. */
  readonly lines: string[] = [];
  /** Reads a line that a program hands to a shell. */
  readonly read: (shell: Shell, line: string, folder: string) => void;
  private readonly made = new Map<string, 'folder' | 'new' | 'moved' | 'gone'>();

  constructor(read: (acts: Acts, shell: Shell, line: string, folder: string) => void) {
    this.read = (...given) => read(this, ...given);
  }

  isFolder(path: string): boolean {
    const made = this.made.get(path);
    return made ? made === 'folder' : !isNetworkPath(path) && isFolder(path);
  }

  private isThere(path: string): boolean {
    const made = this.made.get(path);
    return made ? made !== 'gone' : existsSync(path);
  }

  note(act: Act): void {
    const key = JSON.stringify(act);
    if (!this.list.some((other) => JSON.stringify(other) === key)) this.list.push(act);
  }

  /** Stands in the line to be read, but cannot be followed here. */
  strange(what: string): void {
    this.note({ kind: 'unknown', what, isReadable: true });
  }

  /** What runs does not stand in the line, or there is a secret in it, or a change that has no name. */
  unknown(what: string): void {
    this.note({ kind: 'unknown', what });
  }

  private file(change: FileChange, via: string, loses = false, part?: readonly string[]): void {
    this.note({ kind: 'file', change, via, ...(loses && { loses }), ...(part && { part }) });
  }

  /** Gets its whole content, or with `edits` keeps the rest. */
  write(path: string, via: string, { edits = false } = {}): void {
    const loses = this.made.get(path) === 'moved' && !edits;
    if (!this.isThere(path)) this.made.set(path, 'new');
    this.file({ action: 'write', path, ...(edits && { edits }) }, via, loses);
  }

  /** An empty file, unless one is there. */
  create(path: string, via: string): void {
    if (this.isThere(path)) return;
    this.write(path, via);
  }

  folder(path: string): void {
    if (this.isFolder(path)) return;
    if (!this.isThere(path)) this.made.set(path, 'folder');
    this.note({ kind: 'folder', path });
  }

  /** Where a file or a folder ends up that goes to `to`. */
  private landing(from: string, to: string): string {
    return this.isFolder(to) ? join(to, basename(from)) : to;
  }

  copy(sources: readonly string[], to: string, { via, keeps = false, asContent = false }: Transfer): void {
    const isInto = this.isFolder(to);
    for (const from of sources) {
      const path = asContent ? to : this.landing(from, to);
      const isTaken = this.isThere(path);
      if (isTaken && keeps) continue;
      // Several files that go to one place replace each other.
      const loses = this.made.get(path) === 'moved' || (!isInto && sources.length > 1);
      if (!isTaken) this.made.set(path, this.isFolder(from) ? 'folder' : 'new');
      this.file({ action: 'write', path, from }, via, loses);
    }
  }

  /** Packs or joins several files into one. */
  join(sources: readonly string[], to: string, via: string): void {
    // What is sorted into itself is changed, and not replaced by another.
    if (sources.every((from) => from === to)) return this.write(to, via, { edits: true });
    for (const from of sources) this.file({ action: 'write', path: to, from }, via);
    if (!this.isThere(to)) this.made.set(to, 'new');
  }

  move(sources: readonly string[], to: string, { via, keeps = false }: Transfer): void {
    for (const path of sources) {
      const target = this.landing(path, to);
      const isItself = target.toLowerCase() === path.toLowerCase();
      const isTaken = this.isThere(target) && !isItself;
      if (isTaken && keeps) continue;
      const isOwn = this.isFolder(path) ? 'folder' : 'moved';
      this.made.set(path, 'gone');
      this.made.set(target, isOwn);
      this.file({ action: 'move', path, to: target }, via, isTaken);
    }
  }

  /** Of a file that keeps its folder and replaces nothing, under a name of which only the ending may be known. */
  rename(path: string, ending: string | undefined, via: string): void {
    if (ending === undefined) return this.untold('move', via);
    const folder = this.isFolder(path) ? path : dirname(path);
    this.file({ action: 'move', path, to: join(folder, `…${ending}`) }, via);
  }

  /** One file out of an archive. */
  unpack(path: string, from: string, via: string): void {
    this.file({ action: 'write', path, from }, via, this.made.get(path) === 'moved');
    if (!this.isThere(path)) this.made.set(path, 'new');
  }

  /** Nothing that a command deletes goes to the Recycle Bin. */
  delete(path: string, via: string, part?: readonly string[]): void {
    const wasOwn = this.made.get(path) === 'new';
    this.made.set(path, 'gone');
    if (!wasOwn) this.file({ action: 'delete', path, permanent: true }, via, false, part);
  }

  untold(action: FileChange['action'], via: string): void {
    this.note({ kind: 'untold', action, via });
  }
}

/** The places that a list of acts names, past all that cannot be told. */
export function placesOfActs(acts: readonly Act[]): string[] {
  return acts.flatMap((act) => {
    if (act.kind === 'folder') return [act.path];
    if (act.kind !== 'file') return [];
    const { path, to, from } = act.change;
    return [path, to, from].flatMap((place) => (place ? [resolve(place)] : []));
  });
}
