// The variables that a line for a POSIX shell sets by itself, and those that mean something to the shell or to programs.
import { wordSet } from '../../../../../shared/text/word-sets.ts';

/** The shell goes by them, whoever sets them. */
const SHELLS = wordSet(`
  PATH IFS CDPATH ENV HOME PWD OLDPWD SHELLOPTS GLOBIGNORE FIGNORE EXECIGNORE TMPDIR PROMPT_COMMAND OPTIND OPTERR OPTARG
  SECONDS RANDOM LINENO UID EUID PPID TIMEFORMAT REPLY LANG LANGUAGE TZ`);
const SHELLS_KIND = /^(?:BASH|LC_|PS\d|HIST|COMP)/;

/** Of a variable that no program knows: not one that the shell inherited, and so hands on changed. */
export function isOwnVariable(name: string): boolean {
  return /^[A-Za-z]\w*$/.test(name) && !(name in process.env) && !SHELLS.has(name) && !SHELLS_KIND.test(name);
}

/** In front of a program, these only say how it shows things, or what it is run for. */
export function shapesOutput(name: string, value: string): boolean {
  return (
    /^(?:LANG|LANGUAGE|LC_\w+|TZ|(?:NO|FORCE|CLI)_?COLOR|COLUMNS|CI|NODE_ENV)$/.test(name) &&
    /^[\w./:+-]*$/.test(value)
  );
}
