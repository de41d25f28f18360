// What the readers of the shells hand to the judge: words as a program would receive them.
import type { Acts } from './acts.ts';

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
  /** A pattern gave it, which may fit other files by the time that the line runs; or none yet. */
  matched?: 'now' | 'not yet';
  /** It stands for files that are only found when the line runs. */
  found?: Found;
  /** Outside quotes, it could become several words. */
  isSplit?: boolean;
  /** A text, and no object that could stand for a file. */
  isText?: boolean;
  /** A block of PowerShell's, and what it gives. */
  isBlock?: boolean;
  /** A table of PowerShell's. */
  isTable?: boolean;
  /** It is a running program. */
  isProcess?: boolean;
  /** It is a time of PowerShell's, which any text writes in a way of its own. */
  time?: Date;
  /** How it ends, where only that is known. */
  ending?: string;
  /** PowerShell takes it for a value, also where it begins with a dash. */
  isValue?: boolean;
  /** PowerShell hands over several in one. */
  list?: readonly Word[];
}

/** Where a command runs, and how its shell reads the names of files. */
export interface Place {
  folder: string;
  /** On Windows the programs put in names for `*` themselves, and it also matches names that begin with a dot. */
  windows: boolean;
}

/** One program as a line starts it. */
export interface Call {
  /** As the shell finds it, without ".exe". */
  name: string;
  words: readonly Word[];
  place: Place;
  acts: Acts;
  shell: 'posix' | 'prompt' | 'powershell';
  /** What a person would know the program by, where that is not its name. */
  via?: string;
  /** What comes down the pipe. */
  piped?: readonly Word[];
}

/** Each of the values that PowerShell hands over in one. */
export const valuesOf = (word: Word): readonly Word[] => word.list?.flatMap(valuesOf) ?? [word];
export const foundWord = (found: Found): Word => ({ text: './found', found });
export const plainWord = (text: string): Word => ({ text });
export const UNKNOWN_WORD: Word = { text: '', unknown: true };

/** It stands in the line in so many words. */
export const isTold = ({ unknown, secret, found }: Word) => !unknown && !secret && !found;
