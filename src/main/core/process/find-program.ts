// Where on the search path a program lies.
import { accessSync, constants } from 'node:fs';
import path from 'node:path';
import { orElse } from '../../../shared/basics/attempt.ts';
import { isWindows } from '../machine/os.ts';
import { statOrNull } from '../store/file-facts.ts';
import { cmdQuote, IN_UTF8 } from './cmd-quote.ts';
import { runProgram } from './run-program.ts';

const MAX_OUTPUT = 20_000;

function isProgram(file: string): boolean {
  const mayRun = () => accessSync(file, constants.X_OK) === undefined;
  return statOrNull(file)?.isFile() === true && orElse(mayRun, false);
}

/** Starts no process: each would hold the event loop for a moment, and some ask for a dozen programs at once. */
function onSearchPath(name: string): string[] {
  const folders = (process.env.PATH ?? '').split(path.delimiter).filter(Boolean);
  return folders.map((folder) => path.join(folder, name)).filter(isProgram);
}

/** A path in each line, and the empty text when there is none. */
export async function findProgram(name: string, timeoutMs: number): Promise<string> {
  if (!isWindows()) return onSearchPath(name).join('\n');
  // Its rules are its own: endings, aliases and the current folder. By itself it would lose the letters of an Arabic user
  // folder.
  const line = `/d /s /c "${IN_UTF8}where.exe ${cmdQuote(name)}"`;
  const options = { timeoutMs, maxChars: MAX_OUTPUT, verbatim: true };
  const { ok, stdout } = await runProgram('cmd.exe', [line], options);
  return ok ? stdout : '';
}
