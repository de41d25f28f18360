// What one program does when it is started with these words. Each table is asked in turn: it only reads; it changes files
// that it names; it does something that has a name. What none of them knows is unknown, and asks.
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { findRuns } from './find.ts';
import { gitBranches, gitWords } from '../git/reading.ts';
import { lookSet, makesColoursKey } from './looks.ts';
import { opensOnly } from './opening.ts';
import { makesFiles } from './making.ts';
import { packingOf } from './packing.ts';
import { moduleRun } from './python-module.ts';
import { programReads } from './reading.ts';
import { pythonReads } from '../python/reads-only.ts';
import { shapesOutput } from '../posix/variables.ts';
import { foundWord, UNKNOWN_WORD, type Word } from '../words.ts';
import { type Call, noteUnknown } from './call.ts';
import { deedOf } from './deeds.ts';
import { changesFiles } from './files.ts';
import { isLight } from './light.ts';
import { notePacking } from './packed.ts';
import { projectTask } from './projects.ts';

/** They start the program that follows, which does what it does. With the options that take no word of their own. */
const LAUNCHERS: ReadonlyMap<string, RegExp> = new Map([
  ['command', /^-p$/],
  ['nohup', /^$/],
  ['time', /^-p$/],
  ['nice', /^(?:-n|-?\d+|-n-?\d+)$/],
  ['ionice', /^(?:-c\d?|-n\d?|-t|\d)$/],
  ['timeout', /^(?:--preserve-status|--foreground|\d+(?:\.\d+)?[smhd]?)$/],
  ['stdbuf', /^-[ioe][L\d]+$/],
]);
const SHELLS = wordSet('bash sh dash zsh');
const XARGS_ALONE = /^(?:-0|-r|-t|-x|-0r|-r0|--null|--no-run-if-empty|--verbose|-[PnL]\d+)$/;
const XARGS_VALUE = /^-[PnLsd]$/;

/** The program behind a launcher, or null. */
function launched({ name, given }: Call): Pick<Call, 'name' | 'given'> | null {
  const options = LAUNCHERS.get(name);
  if (name === 'env') return behindVariables(given);
  if (!options) return null;
  const start = given.findIndex(({ text }) => !options.test(text));
  const program = given[start];
  if (!program || program.unknown || program.text.startsWith('-')) return null;
  return { name: program.text, given: given.slice(start + 1) };
}

function behindVariables(given: readonly Word[]): Pick<Call, 'name' | 'given'> | null {
  const start = given.findIndex(({ text }) => !/^\w+=/.test(text));
  const arePlain = given.slice(0, Math.max(start, 0)).every(({ text, unknown }) => {
    const [name = '', value = ''] = text.split(/=(.*)/s);
    return !unknown && shapesOutput(name, value);
  });
  const program = given[start];
  if (!arePlain || !program || program.unknown || program.text.startsWith('-')) return null;
  return { name: program.text, given: given.slice(start + 1) };
}

/** `xargs` hands a program the names that come down the pipe. */
function runFound(call: Call): void {
  const { given, place, acts } = call;
  const rest = [...given];
  let mark = '';
  for (let word = rest[0]; word?.text.startsWith('-'); word = rest[0]) {
    rest.shift();
    const [, attached] = /^(?:-I|--replace=)(.*)$/s.exec(word.text) ?? [];
    if (attached !== undefined) mark = attached || rest.shift()?.text || '';
    else if (XARGS_VALUE.test(word.text)) rest.shift();
    else if (!XARGS_ALONE.test(word.text)) return acts.unknown('xargs');
  }
  const [program, ...words] = rest;
  const name = place.piped ? foundWord(place.piped) : UNKNOWN_WORD;
  const put = (word: Word) =>
    mark && word.text.includes(mark) ? (word.text === mark ? name : UNKNOWN_WORD) : word;
  if (program?.unknown) return acts.unknown('xargs');
  runProgram({
    ...call,
    name: program?.text ?? 'echo',
    given: mark ? words.map(put) : [...words, name],
    place: { ...place, piped: undefined },
  });
}

/** `bash -c "…"` reads its line as the shell around it does. */
function runShell(call: Call): void {
  const [option, line, ...others] = call.given;
  const isPlain =
    /^-[elu]*c$/.test(option?.text ?? '') && line && !line.unknown && !line.found && others.length === 0;
  if (isPlain) call.acts.read('posix', line.text, call.place.folder);
  else noteUnknown(call);
}

function runsPython({ given, place, acts }: Call): boolean {
  const written: string[] = [];
  const mayWrite = (path: string) => written.push(path) > 0;
  if (!pythonReads(given, place, mayWrite)) return false;
  for (const path of written) acts.write(path, 'python');
  return true;
}

export function runProgram(call: Call): void {
  const { name, given, place, acts } = call;
  if (programReads(name, given, place)) return;
  // Some programs are called by what they do.
  const [first] = given;
  if (name === 'magick' && /^(?:mogrify|convert|identify)$/.test(first?.text ?? ''))
    return runProgram({ ...call, name: first?.text ?? '', given: given.slice(1) });
  const module = moduleRun(name, given, place);
  if (module) return runProgram({ ...call, name: module.name, given: module.words });
  const inner = launched(call);
  if (inner) return runProgram({ ...call, ...inner });
  if (name === 'xargs') return runFound(call);
  if (SHELLS.has(name)) return runShell(call);
  if (name === 'find') {
    const run = (program: string, words: readonly Word[], via: string) =>
      runProgram({ ...call, name: program, given: words, ...(via !== program && { via }) });
    if (!findRuns(given, place, run)) acts.unknown(name);
    return;
  }
  const texts = given.map(({ text }) => text);
  const look = lookSet(name, texts);
  if (look) return acts.note({ kind: 'light', text: look });
  if (isLight(name, texts) && given.every(({ unknown, found }) => !unknown && !found))
    return acts.note({ kind: 'light' });
  if (name === 'git' && gitBranches(given, place)) return acts.note({ kind: 'light' });
  if (name === 'xdg-open' && opensOnly('start', given, place)) return acts.note({ kind: 'light' });
  if (makesColoursKey(name, texts)) return acts.note({ kind: 'light' });
  if (/^python3?$/.test(name) && runsPython(call)) return;
  const packing = given.some(({ unknown, found }) => unknown || found)
    ? null
    : packingOf(
        name,
        texts.map((text) => [text]),
      );
  if (packing) return notePacking(packing, place, acts, name);
  if (makesFiles(call) || changesFiles(call)) return;
  const task = projectTask(name, name === 'git' ? gitWords(given, place) : given);
  if (task) return acts.note({ kind: 'project', task });
  const deed = deedOf(name, given, place);
  if (deed) acts.note({ kind: 'does', ...deed });
  else noteUnknown(call);
}
