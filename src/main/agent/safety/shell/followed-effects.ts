// The files that a command changes where it names them by variables that the same line sets: `F=a.txt; cp "$F" b.txt`.
import { resolve } from 'node:path';
import { type FileEffect, shellFileEffects } from './file-effects.ts';
import { posixReadsOnly } from './posix.ts';
import { programReads } from './posix-programs.ts';
import { powershellReadsBut } from './powershell/reads-only.ts';
import type { Allows, ShellLine } from './words.ts';

const namesByVariable = ({ target, to = '', from = [] }: FileEffect) =>
  [target, to, ...from].some((place) => place.includes('$'));

/** Null where the line does anything else that changes something, or not all can be told. */
function followed({ command, powershell }: ShellLine, cwd: string): FileEffect[] | null {
  const found: FileEffect[] = [];
  const takes: Allows = (name, given, { folder }) => {
    if (!powershell && programReads(name, given, { folder, windows: false })) return true;
    const isPlain = given.every((word) => !word.unknown && !word.found && !/["'`$\n]/.test(word.text));
    // A place is told from where the line starts.
    if (!isPlain || (folder && folder !== resolve(cwd))) return false;
    const effects = shellFileEffects([name, ...given.map(({ text }) => `"${text}"`)].join(' '));
    found.push(...effects);
    return effects.length > 0;
  };
  const isFollowed = powershell
    ? powershellReadsBut(command, takes)
    : posixReadsOnly(command, resolve(cwd), takes);
  return isFollowed ? found : null;
}

/** `shellFileEffects`, with the values of the variables in place of their names wherever those can be told. */
export function lineFileEffects(line: ShellLine, cwd: string): FileEffect[] {
  const written = shellFileEffects(line.command);
  return (written.some(namesByVariable) && followed(line, cwd)) || written;
}
