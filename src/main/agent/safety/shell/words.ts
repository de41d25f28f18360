// What the readers of the shells hand to the judgement of programs: words as a program would receive them.

export interface ShellLine {
  command: string;
  powershell: boolean;
}

/** What an earlier part of the line found on the disk: anything below these folders that fits these names. */
export interface Found {
  folders: readonly string[];
  /** Patterns for the names of files. Empty for any name. */
  names: readonly string[];
  /** Only what lies in the folders themselves, and not in those below. */
  flat?: boolean;
  /** Also what lies behind links, which can lead anywhere. */
  follows?: boolean;
}

export interface Word {
  /** With its quoting taken off and its variables put in. */
  text: string;
  /** What stands there cannot be told before the line runs. It could be any file, and any option. */
  unknown?: boolean;
  /** It would show a variable that is named as keys and passwords are. */
  secret?: boolean;
  /** A calculation gave it, so it holds a number at most. */
  isNumber?: boolean;
  /** A pattern gave it, which may fit other files by the time that the line runs; or none yet. */
  matched?: 'now' | 'not yet';
  /** It stands for files that are only found when the line runs. */
  found?: Found;
  /** It is the running program of this name. */
  process?: string;
  /** How it ends, where only that is known. */
  ending?: string;
  /** A text, and no object that could do something. PowerShell searches it, and not a file of that name. */
  isText?: boolean;
}

/** Where a command runs, and how its shell reads the names of files. */
export interface Place {
  folder: string;
  /** On Windows the programs put in names for `*` themselves, and it also matches names that begin with a dot. */
  windows: boolean;
  /** What the loops of the line have set. */
  variables?: ReadonlyMap<string, Word>;
  /** How often the loops around a command run it. */
  rounds?: number;
  /** The files whose names come down the pipe. */
  piped?: Found;
}

/**
 * Stands for all drives of this computer, which are only listed when the line runs. It is no place that could be searched
 * beforehand, so nothing is printed of what lies there.
 */
const ANY_DRIVE = '//./';
export const DRIVES: Word = { text: 'found', found: { folders: [ANY_DRIVE], names: [] } };
export const isOnDrives = ({ found }: Word) => found?.folders.includes(ANY_DRIVE) === true;

export const foundWord = (found: Found): Word => ({ text: './found', found });
export const plainWord = (text: string): Word => ({ text });
export const UNKNOWN_WORD: Word = { text: '', unknown: true };
