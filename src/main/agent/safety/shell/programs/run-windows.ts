// The same as run.ts for Windows' shells, whose commands also open windows and set how Windows looks.
import type { Acts } from '../acts.ts';
import { gitBranches, gitWords } from '../git/reading.ts';
import { lookSet, makesColoursKey } from './looks.ts';
import { opensOnly } from './opening.ts';
import { makesFiles } from './making.ts';
import { packingOf } from './packing.ts';
import { moduleRun } from './python-module.ts';
import { windowsProgramReads } from './reading-windows.ts';
import { pythonReads } from '../python/reads-only.ts';
import { type Place, plainWord, type Word } from '../words.ts';
import { type CmdletArgument, changesWindowsFiles } from './cmdlets.ts';
import { noteUnknown } from './call.ts';
import { deedOf } from './deeds.ts';
import { isLight } from './light.ts';
import { isEverywhere, looksOnly } from './looking.ts';
import { notePacking } from './packed.ts';
import { projectTask } from './projects.ts';

export interface WindowsCall {
  /** In lower case, without ".exe". */
  name: string;
  /** As a program gets them. */
  words: readonly Word[];
  /** As a command of the shell's own gets them. */
  given: readonly CmdletArgument[];
  place: Place;
  acts: Acts;
  /** What comes down the pipe. */
  piped?: readonly Word[] | null;
  /** The command prompt's own commands are known, as `type` and `dir`. */
  builtIns?: boolean;
}

const isTold = ({ unknown, secret, found }: Word) => !unknown && !secret && !found;

const SWITCH =
  /^-(?:noprofile|nop|noninteractive|nologo|executionpolicy|ep|bypass|unrestricted|remotesigned)$/i;

/** The line in `cmd /c "…"` and `powershell -Command "…"`. Null for another program, and where it cannot be told. */
function innerLine(name: string, words: readonly Word[]): string | null {
  if (!words.every(isTold)) return null;
  const texts = words.map(({ text }) => text);
  if (name === 'cmd') {
    const start = texts.findIndex((text) => /^\/[ck]$/i.test(text));
    return start < 0 || !texts.slice(0, start).every((text) => /^\/[dsq]$/i.test(text))
      ? null
      : texts.slice(start + 1).join(' ');
  }
  if (!/^(?:powershell|pwsh)$/.test(name)) return null;
  const start = texts.findIndex(
    (text) => !SWITCH.test(text) && !/^(?:bypass|unrestricted|remotesigned)$/i.test(text),
  );
  const line = /^-c(?:ommand)?$/i.test(texts[start] ?? '') ? texts.slice(start + 1) : texts.slice(start);
  return start < 0 || line[0]?.startsWith('-') || /\.ps1$/i.test(line[0] ?? '') ? null : line.join(' ');
}

export function runWindowsProgram(call: WindowsCall): void {
  const { name, words, given, place, acts, piped = null, builtIns } = call;
  if (windowsProgramReads(name, words, place, { builtIns })) return;
  if (isEverywhere(name) && looksOnly(name, words, place)) return;
  const module = moduleRun(name, words, place);
  if (module) return runWindowsProgram({ ...call, ...module, given: given.slice(2) });
  const texts = words.map(({ text }) => text);
  const inner = innerLine(name, words);
  if (inner !== null) return acts.read(name === 'cmd' ? 'prompt' : 'powershell', inner, place.folder);
  // What it is called on, and how bright, cannot do more.
  if (isLight(name, texts) && (words.every(isTold) || name === 'invoke-cimmethod'))
    return acts.note({ kind: 'light' });
  // What comes down the pipe can be any word.
  const all = piped ? [...words, ...piped] : words;
  if (all.every(isTold)) {
    if (opensOnly(name, words, place)) return acts.note({ kind: 'light' });
    const look = lookSet(name, texts);
    if (look) return acts.note({ kind: 'light', text: look });
    if (name === 'git' && gitBranches(words, place)) return acts.note({ kind: 'light' });
    if (makesColoursKey(name, texts)) return acts.note({ kind: 'light' });
  }
  if (/^(?:python3?|py)$/.test(name) && !piped) {
    const written: string[] = [];
    if (pythonReads(words, place, (path) => written.push(path) > 0)) {
      for (const path of written) acts.write(path, 'python');
      return;
    }
  }
  const lists = given.flatMap(({ parameter, values = [] }) => [
    ...(parameter === undefined ? [] : [[`-${parameter}`]]),
    ...(values.length > 0 ? [values.map(({ text }) => text)] : []),
  ]);
  const packing = given.every(({ values = [] }) => values.every(isTold)) && packingOf(name, lists);
  if (packing) return notePacking(packing, place, acts, name);
  // Windows has a "convert" of its own, for whole drives.
  if (!piped && name !== 'convert' && makesFiles({ name, given: words, place, acts })) return;
  if (changesWindowsFiles({ name, place, acts }, given, piped)) return;
  const task = piped ? null : projectTask(name, name === 'git' ? gitWords(words, place) : words);
  if (task) return acts.note({ kind: 'project', task });
  const processes = piped?.flatMap(({ process }) => (process ? ['-name', process] : [])) ?? [];
  const deed = deedOf(name, [...words, ...processes.map(plainWord)], place);
  if (deed) acts.note({ kind: 'does', ...deed });
  else noteUnknown({ name, given: words, place, acts });
}
