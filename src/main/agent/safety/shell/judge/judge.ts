// What one program does when it is started with these words. Its line in the table says so. What has none, or does not keep to it,
// asks.
import { existsSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { pushOf } from '../git/pushing.ts';
import { gitCall, staysInProject } from '../git/reading.ts';
import { EVERYWHERE, MEDIA } from '../table/everywhere.ts';
import { CMDLETS } from '../table/cmdlets.ts';
import { POSIX } from '../table/posix.ts';
import { PROMPT, WINDOWS } from '../table/windows.ts';
import { type Call, isTold, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';
import { readFind } from './find.ts';
import { holdsTo, type Line, tableOf } from './line.ts';
import { makesDocument } from './making.ts';
import { opensOnly } from './opening.ts';
import { tarCall } from './packing.ts';
import { projectTask } from './projects.ts';
import { innerLine, startedBy } from './starting.ts';
import { noteKept, noteUnknown } from './unknown.ts';

const [POSIX_LINES, EVERYWHERE_LINES, MEDIA_LINES, PROMPT_LINES, WINDOWS_LINES, CMDLET_LINES] = [
  tableOf('letters', POSIX),
  tableOf('letters', EVERYWHERE),
  tableOf('words', MEDIA),
  tableOf('slashes', PROMPT),
  tableOf('slashes', WINDOWS),
  tableOf('parameters', CMDLETS),
];
const TABLES = {
  posix: [POSIX_LINES, EVERYWHERE_LINES, MEDIA_LINES],
  prompt: [PROMPT_LINES, WINDOWS_LINES, EVERYWHERE_LINES, MEDIA_LINES],
  powershell: [CMDLET_LINES, WINDOWS_LINES, EVERYWHERE_LINES, MEDIA_LINES],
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

/** Those whose words follow a grammar of their own. True where all is told. */
const OWN_GRAMMAR: ReadonlyMap<string, (call: Call) => boolean> = new Map(
  Object.entries({
    find: (call) =>
      call.shell === 'posix' &&
      readFind(call, (name, words, via) => judge({ ...call, name, words, ...(via !== name && { via }) })) !==
        null,
    xargs: (call) => (runFound(call), true),
    sed: (call) => {
      const words = call.words.filter(({ text }) => !/^(?:-i(?:\.\w+)?|--in-place)$/.test(text));
      return words.length < call.words.length && keepsToLine({ ...call, name: 'sed -i', words });
    },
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
const ONLY_OWN = /^(?:git|npm|find|xargs)$/;
/** Windows has others of these names. */
const OF_POSIX = /^(?:find|xargs|sed)$/;

/** Its lines: for its command, which may stand behind options, and for itself. */
function linesFor({ name, words, shell }: Call): { line: Line; words: readonly Word[] }[] {
  const start = words.findIndex(({ text, unknown }) => unknown || !/^--?[a-z][\w-]*$/.test(text));
  const calls = [3, 2, 1].flatMap((count) => {
    const command = start < 0 ? [] : words.slice(start, start + count);
    const rest = [...words.slice(0, Math.max(start, 0)), ...words.slice(start + count)];
    return command.length === count && command.every(isTold)
      ? { called: [name, ...command.map(({ text }) => text)].join(' '), rest }
      : [];
  });
  return [...calls, { called: name, rest: words }].flatMap(({ called, rest }) =>
    TABLES[shell].flatMap((table) => (table.get(called) ?? []).map((line) => ({ line, words: rest }))),
  );
}

function keepsToLine(call: Call): boolean {
  const [first, ...others] = call.words;
  const lines = linesFor(call);
  const asksForHelp =
    others.length === 0 &&
    /^--(?:help|version)$/.test(first?.text ?? '') &&
    lines.some(({ line }) => line.style === 'letters');
  return asksForHelp || lines.some(({ line, words }) => holdsTo(line, { ...call, words }));
}

export function judge(call: Call): void {
  const { name, words, place, acts, piped, shell } = call;
  const inner = innerLine(call);
  if (inner) return acts.read(...inner, place.folder);
  const started = startedBy(call);
  if (started) return judge({ ...call, ...started });
  const isPlain = [...words, ...(piped ?? [])].every(isTold);
  if (isPlain && opensOnly(name, words, place)) return acts.note({ kind: 'light' });
  const before = acts.list.length;
  const own = shell === 'posix' || !OF_POSIX.test(name) ? OWN_GRAMMAR.get(name) : undefined;
  if (own?.(call) || ((!own || !ONLY_OWN.test(name)) && keepsToLine(call))) return;
  const isChanged = acts.list.length > before;
  if (isPlain && !isChanged) {
    if (makesDocument(call)) return;
    const task = projectTask(name, name === 'git' ? gitCall(words, place).words : words);
    if (task) return acts.note({ kind: 'project', task });
  }
  const push = name === 'git' ? pushOf(words, place) : null;
  if (push) return acts.note({ kind: 'does', ...push });
  const isKnown = ONLY_OWN.test(name) || linesFor(call).length > 0;
  if (isChanged || !isKnown || !noteKept(call)) noteUnknown(call);
}
