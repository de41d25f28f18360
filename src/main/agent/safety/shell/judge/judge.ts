// What one program does when it is started with these words. Its line in the table says so. What has none, or does not keep to it,
// asks.
import { existsSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { pushOf } from '../git/pushing.ts';
import { gitCall, staysInProject } from '../git/reading.ts';
import { placeOf } from '../../place-names.ts';
import { isElsewhere, mayLookAt, maySearch } from '../may-look.ts';
import { EVERYWHERE, LOOKERS, MEDIA } from '../table/everywhere.ts';
import { CMDLETS } from '../table/cmdlets.ts';
import { POSIX } from '../table/posix.ts';
import { PROMPT, WINDOWS } from '../table/windows.ts';
import { type Call, isTold, type Place, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';
import { pathsOf } from './effects.ts';
import { readFind } from './find.ts';
import { holdsTo, type Line, tableOf } from './line.ts';
import { makesDocument } from './making.ts';
import { opensOnly } from './opening.ts';
import { tarCall } from './packing.ts';
import { projectTask } from './projects.ts';
import { SCRIPTS } from './scripts.ts';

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

/** They start the program that follows, after a number at most. */
const STARTS_NEXT = /^(?:command|env|nice|nohup|time|timeout)$/;

/** The program behind another one, or the module that Python is told to run by its name. */
function startedBy({ name, words, place, shell }: Call): Pick<Call, 'name' | 'words'> | null {
  if (shell === 'posix' && STARTS_NEXT.test(name)) {
    const [program, ...others] = words.slice(/^\d+[smhd]?$/.test(words[0]?.text ?? '') ? 1 : 0);
    return program && isTold(program) && !/^-|=/.test(program.text)
      ? { name: program.text, words: others }
      : null;
  }
  const [first, module, ...given] = words;
  const isModule =
    /^(?:python3?|py)$/.test(name) &&
    first?.text === '-m' &&
    /^(?:pip|pytest|unittest|ruff|black|mypy)$/.test(module?.text ?? '');
  // A file of that name in the folder would run in its place, and only a task of the project may be its own.
  const isShadowed = module?.text === 'pip' && existsSync(join(place.folder, 'pip.py'));
  return isModule && module && !isShadowed ? { name: module.text, words: given } : null;
}

const POWERSHELL_SWITCH =
  /^-(?:noprofile|nop|noninteractive|nologo|executionpolicy|ep)$|^(?:bypass|unrestricted|remotesigned)$/i;

/** The line that is handed to a shell: `bash -c "…"`, `cmd /c …`, `powershell -Command …`. Null where it cannot be told. */
function innerLine({ name, words, shell }: Call): [Call['shell'], string] | null {
  if (!words.every(isTold)) return null;
  const texts = words.map(({ text }) => text);
  // On Windows it works in folders of other names.
  if (/^(?:ba|da|z)?sh$/.test(name) && shell === 'posix')
    return /^-[elu]*c$/.test(texts[0] ?? '') && texts.length === 2 ? ['posix', texts[1] ?? ''] : null;
  if (name === 'cmd') {
    const start = texts.findIndex((text) => !/^\/[dsq]$/i.test(text));
    return /^\/[ck]$/i.test(texts[start] ?? '') ? ['prompt', texts.slice(start + 1).join(' ')] : null;
  }
  if (!/^(?:powershell|pwsh)$/.test(name)) return null;
  const start = texts.findIndex((text) => !POWERSHELL_SWITCH.test(text));
  if (/^-e(?:c|nc\w*)?$/i.test(texts[start] ?? '') && texts.length === start + 2)
    return ['powershell', Buffer.from(texts[start + 1] ?? '', 'base64').toString('utf16le')];
  const isNamed = /^-c(?:ommand)?$/i.test(texts[start] ?? '');
  const line = texts.slice(isNamed ? start + 1 : start);
  // Without a name, PowerShell 7 takes it for the name of a script.
  const isLine =
    start >= 0 &&
    line.length > 0 &&
    !line[0]?.startsWith('-') &&
    (isNamed || name === 'powershell') &&
    !/\.ps1$/i.test(line[0] ?? '');
  return isLine ? ['powershell', line.join(' ')] : null;
}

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

/** Whether a program is given another computer, or what may not be shown. */
function isKept({ unknown, secret, text, list, found }: Word, place: Place): boolean {
  if (list) return list.some((each) => isKept(each, place));
  if (found) return !maySearch(found, place);
  return secret === true || (!unknown && !mayLookAt({ text }, place));
}

/** What a card has to say of a program that would only look, but at a file that may not be shown. */
function noteKept({ words, place, acts }: Call): boolean {
  const [path] = words
    .flatMap(({ list, ...word }) => list ?? word)
    .filter((word) => isTold(word) && !isElsewhere(word.text) && !mayLookAt(word, place))
    .flatMap((word) => pathsOf(word, place) ?? [])
    .filter((path) => existsSync(path));
  if (path)
    acts.note({
      kind: 'does',
      text: 'read what may hold passwords or keys: {path}',
      values: { path: placeOf(path) },
    });
  return path !== undefined;
}

const SCRIPT = /\.(?:ps1|pyw?|[cm]?[jt]s|rb|pl|php|(?:ba|z)?sh|lua|r|jl)$/i;
const RUNS_SCRIPTS =
  /^(?:python3?|py|node|deno|bun|ruby|perl|php|(?:ba|z|da)?sh|lua|rscript|julia|powershell|pwsh)$/;
/** What follows is code, or the name of something that came with the program. */
const TAKES_CODE = /^-(?:[cemrp]|eval|print|command|enc\w*|)$/i;

/** What they run is named by their words, or stands elsewhere: git has it from the repository, too. */
const RUNS_MORE =
  /^(?:git|make|npm|npx|bunx|uvx|ssh|eval|source|\.|iex|invoke-expression|sudo|doas|su|pkexec|runas|command|env|time|timeout|nice|nohup)$/;
/** A program is told so by its own command, a question to a database or, in PowerShell, its name: "gh pr list", "/query". */
const SAYS_IT_LOOKS =
  /^(?:--?|[/.])?(?:get|find|show|list|ls|status|query|describe|inspect|info|view|select|tables)(?=$|[-\s])[^;]*$/i;

/** Whether the most that a strange command could do, by its shape, is to look. Only of such a one may a reader say that it does. */
function mayLook({ name, words, place }: Call, isScript: boolean): boolean {
  if (RUNS_MORE.test(name) || words.some((word) => isKept(word, place))) return false;
  if (isScript)
    return /^(?:python3?|py)$/.test(name) && words[0]?.text === '-c' && SCRIPTS.python(words[1]?.text ?? '');
  const says = words
    .slice(0, 3)
    .some(({ text }, at) => SAYS_IT_LOOKS.test(text) && (at === 0 || !/^[-/]/.test(text)));
  return says || LOOKERS.has(name) || (name.includes('-') && SAYS_IT_LOOKS.test(name));
}

/** Of a program that nothing is known of. The card names the script that it is given, or the program itself. */
function noteUnknown(call: Call): void {
  const { name, words, place, acts } = call;
  const isByPath = /[\\/]/.test(name);
  const isScript = isByPath || RUNS_SCRIPTS.test(name);
  const script = isByPath ? plainWord(name) : (words.find(({ text }) => SCRIPT.test(text)) ?? words[0]);
  const isCode = !isByPath && words.some(({ text }) => TAKES_CODE.test(text));
  const [path, ...others] =
    (isScript && !isCode && script && !script.text.startsWith('-') && pathsOf(script, place)) || [];
  if (path && others.length === 0) acts.note({ kind: 'unknown', what: name, program: placeOf(path), path });
  else
    acts.note({
      kind: 'unknown',
      what: name,
      ...(!isScript && /^[\w.+-]+$/.test(name) && { program: name }),
      ...(mayLook(call, isScript) && { isReadable: true as const }),
    });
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
