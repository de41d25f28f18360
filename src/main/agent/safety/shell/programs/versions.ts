// "python --version" and its like: the program names itself, and does no more.
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import type { Word } from '../words.ts';

/** Not those that let a project's own files choose which version of them runs, such as yarn, cargo and dotnet. */
const PROGRAMS = wordSet(
  'node npm python python3 pip pip3 java javac ruby php perl gcc make cmake docker ffmpeg code curl',
);
const ASKS = /^(?:--version|-version|-[vV])$/;
/** The launcher answers these by itself, without starting any of the versions that it lists. */
const ASKS_DOTNET = /^--list-(?:sdks|runtimes)$/;

export function asksVersion(name: string, given: readonly Word[]): boolean {
  const asks = name === 'dotnet' ? ASKS_DOTNET : PROGRAMS.has(name) && ASKS;
  return asks !== false && given.length === 1 && asks.test(given[0]?.text ?? '');
}
