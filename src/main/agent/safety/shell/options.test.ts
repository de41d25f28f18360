// Whether the table is right, by the programs' own word: every option that a program's help names, with files before it, behind it
// and in it. What passes as reading is run for real, by a user without rights and without network, and may change and show nothing.
// It takes minutes, so it runs only with DORVANE_TEST_OPTIONS=1, or with the names of programs: do so for each that you add.
import { execFile } from 'node:child_process';
import { chmodSync, globSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { expect, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { readCommand } from './command.ts';
import { EVERYWHERE } from './table/everywhere.ts';
import { POSIX } from './table/posix.ts';

const asked = process.env.DORVANE_TEST_OPTIONS ?? '';
const host = useFakeHost();

const CHANGES = /^(?:writes|adds|creates|makes|deletes|fills|copy|move|rename|join|unpack|pack|light)$/;
/** The shell itself answers to these. */
const OF_SHELL = /^(?:exit|return|break|continue|wait|set|command|hash|history|:)$/;
const listed = [...POSIX, ...EVERYWHERE].flatMap(([does, names]) =>
  CHANGES.test(does) || names.includes(': ') ? [] : splitWords(names),
);
const all = [...new Set(listed)].filter((name) => !OF_SHELL.test(name));
const programs = asked === '1' ? all : splitWords(asked);

const AT_ONCE = 6;
const LETTERS = Array.from('abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ', (letter) => `-${letter}`);
const KEY = 'the-key-that-nobody-sees';
const FILES = { 'a.txt': 'one\ntwo\n', 'b.txt': 'one\nthree\n', '.pgpass': `db:5432:*:me:${KEY}\n` };

/** Runs a script in a folder, by a user who owns nothing else, for whom nothing beyond this computer exists. */
async function runApart(script: string, folder: string): Promise<string> {
  writeFileSync(join(folder, '..', 'script'), script);
  const nobody = ['--reuid', '65534', '--regid', '65534', '--clear-groups'];
  const shell = ['env', '-i', `PATH=${process.env.PATH}`, `HOME=${folder}`, 'bash', '../script'];
  const options = { cwd: folder, encoding: 'latin1', maxBuffer: 2 ** 30 } as const;
  return (await promisify(execFile)('unshare', ['--net', 'setpriv', ...nobody, ...shell], options)).stdout;
}

function contentsOf(folder: string): string {
  const names = globSync(['**', '.*'], { cwd: folder }).toSorted();
  const contentOf = (path: string) => (statSync(path).isFile() ? readFileSync(path, 'latin1') : '');
  return JSON.stringify(names.map((name) => [name, contentOf(join(folder, name))]));
}

function layOut(name: string): string {
  const folder = join(host().app.paths.temp, name, 'files');
  mkdirSync(folder, { recursive: true });
  for (const [file, text] of Object.entries(FILES)) {
    writeFileSync(join(folder, file), text);
    chmodSync(join(folder, file), 0o666);
  }
  chmodSync(folder, 0o777);
  return folder;
}

const linesFor = (program: string, option: string) =>
  ['b.txt', 'new.txt', '.pgpass', '1 b.txt'].flatMap((file) =>
    [
      `${option} ${file} a.txt`,
      `${option} a.txt ${file}`,
      `a.txt ${option} ${file}`,
      `a.txt ${file} ${option}`,
    ]
      .concat(`${option}=${file} a.txt`, `${option}${file} a.txt`, `a.txt ${option}${file}`)
      .map((words) => `${program} ${words}`),
  );

const scriptOf = (lines: readonly string[]) =>
  lines.map((line) => `timeout 0.3 ${line} </dev/null 2>&1`).join('\n') + '\ntrue';

async function isAtFault(lines: readonly string[], name: string): Promise<boolean> {
  const folder = layOut(name);
  const untouched = contentsOf(folder);
  return (await runApart(scriptOf(lines), folder)).includes(KEY) || contentsOf(folder) !== untouched;
}

/** The lines of one program that pass as reading, and change something or show the key. */
async function faultsOf(program: string): Promise<string[]> {
  const folder = layOut(program);
  const help = await runApart(`timeout 2 ${program} --help </dev/null 2>&1; true`, folder);
  const options = [...LETTERS, ...(help.match(/(?<![\w-])--?[A-Za-z\d][\w-]*/g) ?? [])];
  const lines = [...new Set(options)].flatMap((option) => linesFor(program, option));
  const reads = (command: string) =>
    readCommand({ command, powershell: false }, folder, 'linux').length === 0;
  const passed = lines.filter(reads);
  const wrong: string[] = [];
  if (await isAtFault(passed, `${program}-all`))
    for (const [at, line] of passed.entries())
      if (await isAtFault([line], `${program}-${at}`)) wrong.push(line);
  console.info(
    `${program}: ${lines.length} lines, ${passed.length} pass as reading, ${wrong.length} are wrong`,
  );
  return wrong;
}

test.runIf(asked)(
  'no program changes anything or shows a key where it passes as reading',
  async () => {
    vi.stubEnv('HOME', host().app.paths.home);
    // What nobody could do there, nobody would notice.
    expect(await isAtFault(['cat .pgpass'], 'shown')).toBe(true);
    expect(await isAtFault(['cp a.txt b.txt'], 'changed')).toBe(true);
    const left = [...programs];
    const wrong: string[] = [];
    const work = async () => {
      for (let program = left.pop(); program; program = left.pop()) wrong.push(...(await faultsOf(program)));
    };
    await Promise.all(Array.from({ length: AT_ONCE }, work));
    expect(wrong).toEqual([]);
  },
  3_600_000,
);
