// What one program does when it is started with these words. Its line in the table says so. What has none, or does not keep to it,
// asks.
import { existsSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { pushOf } from '../git/pushing.ts';
import { gitCall, staysInProject } from '../git/reading.ts';
import { EVERYWHERE, TELL_VERSION } from '../table/everywhere.ts';
import { CMDLETS } from '../table/cmdlets.ts';
import { POSIX } from '../table/posix.ts';
import { PROMPT, WINDOWS } from '../table/windows.ts';
import { type Call, isTold, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';
import { readFind } from './find.ts';
import { holdsTo, type Line, noteKept, tableOf } from './line.ts';
import { filesOfScript } from './scripts.ts';
import { makesDocument } from './making.ts';
import { opensOnly } from './opening.ts';
import { tarCall } from './packing.ts';
import { linesOfTask, projectTask } from './projects.ts';
import { innerLine, startedBy } from './starting.ts';
import { noteUnknown } from './unknown.ts';

const [everywhere, windows] = [tableOf(EVERYWHERE), tableOf(WINDOWS, { isSlashed: true })];
const TABLES = {
  posix: [tableOf(POSIX), everywhere],
  prompt: [tableOf(PROMPT, { isSlashed: true }), windows, everywhere],
  powershell: [tableOf(CMDLETS, { isCmdlet: true }), windows, everywhere],
};

/** `xargs` hands a program the names that come down the pipe. */
function runFound(call: Call): void {
  const { words, acts, piped = [] } = call;
  const rest = [...words];
  let mark = '';
  for (let word = rest[0]; word?.text.startsWith('-'); word = rest[0]) {
    rest.shift();
    if (word.text === '-I') mark = rest.shift()?.text ?? '';
    else if (/^-[nPLd]$/.test(word.text)) rest.shift();
    else if (!/^-(?:[0rt]+|[nPL]\d+)$/.test(word.text)) return acts.unknown('xargs');
  }
  const [program = plainWord('echo'), ...given] = rest;
  const [name = UNKNOWN_WORD] = piped;
  const put = (word: Word) => (word.text === mark ? name : word.text.includes(mark) ? UNKNOWN_WORD : word);
  if (!isTold(program)) return acts.unknown('xargs');
  judge({ ...call, name: program.text, words: mark ? given.map(put) : [...given, name], piped: undefined });
}

/** A project can name another registry for npm, and programs that it starts. */
const hasNpmSettings = (folder: string): boolean =>
  existsSync(join(folder, '.npmrc')) || (dirname(folder) !== folder && hasNpmSettings(dirname(folder)));

/** With a script that does nothing else. */
function worksOnFiles(call: Call, words = call.words, name = call.name): boolean {
  const files = filesOfScript(call.name, words);
  return files !== null && keepsToLine({ ...call, name, words: files });
}

/** Those whose words follow a grammar of their own. True where all is told. */
const OWN_GRAMMAR: ReadonlyMap<string, (call: Call) => boolean> = new Map(
  Object.entries({
    find: (call) =>
      call.shell === 'posix' &&
      readFind(call, (name, words, via) => judge({ ...call, name, words, ...(via !== name && { via }) })) !==
        null,
    xargs: (call) => (runFound(call), true),
    sed: (call) => {
      const words = call.words.filter(({ text }) => !/^(?:-i(?:\.\w+)?|--in-place(?:=\.\w+)?)$/.test(text));
      return words.length < call.words.length
        ? worksOnFiles({ ...call, via: 'sed -i' }, words, 'sed-i')
        : worksOnFiles(call);
    },
    ...Object.fromEntries(
      ['awk', 'gawk', 'mawk', 'jq'].map((name) => [name, (call: Call) => worksOnFiles(call)]),
    ),
    git: (call) => {
      const at = gitCall(call.words, call.place);
      return staysInProject(at) && keepsToLine({ ...call, ...at });
    },
    tar: (call) => {
      const packs = tarCall(call);
      return packs !== null && keepsToLine({ ...call, ...packs, via: 'tar' });
    },
    npm: (call) => !hasNpmSettings(call.place.folder) && keepsToLine(call),
  }),
);
/** Their lines in the table do not hold by themselves. */
const ONLY_OWN = /^(?:git|npm|find|xargs|sed|[gm]?awk|jq)$/;
/** Windows has others of these names. */
const OF_POSIX = /^(?:find|xargs|sed)$/;

/** Whatever follows these, they say nothing of what a program does. */
const IN_FRONT = /^--(?:no-pager|user|quiet)$/;

/** Its lines: for its command, which may have a second word, and for itself. */
function linesFor({ name, words, shell }: Call): { line: Line; words: readonly Word[] }[] {
  const given = words.slice(
    Math.max(
      words.findIndex(({ text }) => !IN_FRONT.test(text)),
      0,
    ),
  );
  return [2, 1, 0].flatMap((count) => {
    const command = given.slice(0, count);
    const called = [name, ...command.map(({ text }) => text)].join(' ');
    const rest = count === 0 ? words : given.slice(count);
    return command.length === count && command.every(isTold)
      ? TABLES[shell].flatMap((table) => (table.get(called) ?? []).map((line) => ({ line, words: rest })))
      : [];
  });
}

function keepsToLine(call: Call): boolean {
  const said = call.words.map(({ text }) => text).join(' ');
  const lines = linesFor(call);
  const asksForHelp =
    /^--(?:help|version)$/.test(said) && lines.some(({ line }) => !line.isCmdlet && !line.isSlashed);
  const asksForVersion = TELL_VERSION[said]?.has(call.name) === true;
  return asksForHelp || asksForVersion || lines.some(({ line, words }) => holdsTo(line, { ...call, words }));
}

/** The command prompt first looks for a program where it is, and gives the ending to a name that has none. */
function ownProgram({ name, words: [next], place: { folder }, shell }: Call): string | undefined {
  if (shell !== 'prompt' || /[\\/]/.test(name)) return undefined;
  const endings = next?.text.startsWith('.') ? [next.text] : ['.com', '.exe', '.bat', '.cmd'];
  return endings.map((ending) => `./${name}${ending}`).find((path) => existsSync(join(folder, path)));
}

export function judge(call: Call): void {
  const { name, words, place, acts, piped, shell } = call;
  const own = ownProgram(call);
  if (own) return noteUnknown({ ...call, name: own }, false);
  const inner = innerLine(call);
  if (inner) return acts.read(...inner, place.folder);
  const started = startedBy(call);
  if (started) return judge({ ...call, ...started });
  const isPlain = [...words, ...(piped ?? [])].every(isTold);
  if (isPlain && opensOnly(name, words, place)) return acts.note({ kind: 'light' });
  const before = acts.list.length;
  const grammar = shell === 'posix' || !OF_POSIX.test(name) ? OWN_GRAMMAR.get(name) : undefined;
  if (grammar?.(call) || ((!grammar || !ONLY_OWN.test(name)) && keepsToLine(call))) return;
  const isChanged = acts.list.length > before;
  if (isPlain && !isChanged) {
    if (makesDocument(call)) return;
    const task = projectTask(name, name === 'git' ? gitCall(words, place).words : words);
    const runs = task === null ? undefined : linesOfTask(name, task, place.folder);
    if (task) return acts.note({ kind: 'project', task, ...(runs && { runs }) });
  }
  const push = name === 'git' ? pushOf(words, place) : null;
  if (push) return acts.note({ kind: 'does', ...push });
  const isKnown = ONLY_OWN.test(name) || linesFor(call).length > 0;
  if (isChanged || !isKnown || !noteKept(call, words)) noteUnknown(call, isKnown);
}
