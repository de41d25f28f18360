// Asks the system where on the search path a program lies.
import { isWindows } from '../machine/os.ts';
import { cmdQuote, IN_UTF8 } from './cmd-quote.ts';
import { type ProgramResult, runProgram } from './run-program.ts';

const MAX_OUTPUT = 20_000;

/** What it prints: a path in each line. */
export function findProgram(name: string, timeoutMs: number): Promise<ProgramResult> {
  const options = { timeoutMs, maxChars: MAX_OUTPUT };
  if (!isWindows()) return runProgram('which', [name], options);
  // By itself it would lose the letters of an Arabic user folder.
  const line = `/d /s /c "${IN_UTF8}where.exe ${cmdQuote(name)}"`;
  return runProgram('cmd.exe', [line], { ...options, verbatim: true });
}
