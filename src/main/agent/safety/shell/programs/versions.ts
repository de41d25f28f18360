// "python --version" and its like: the program names itself, and does no more.
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import type { Word } from '../words.ts';

/** Not those that let a project's own files choose which version of them runs, such as yarn, cargo and dotnet. */
const PROGRAMS = wordSet(
  'node npm python python3 pip pip3 java javac ruby php perl gcc make cmake docker ffmpeg code curl',
);
const ASKS = /^(?:--version|-version|-[vV])$/;

export function asksVersion(name: string, given: readonly Word[]): boolean {
  return PROGRAMS.has(name) && given.length === 1 && ASKS.test(given[0]?.text ?? '');
}
