// Finds the command with which a project checks itself.
import { join } from 'node:path';
import { asRecord, asString, parseJson } from '../../../../shared/basics/records.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { textOf } from '../../../core/store/file-facts.ts';
import { fileNamesIn } from '../../../core/store/upkeep.ts';

export interface VerifyCommand {
  /** Empty when there is none. */
  command: string;
  /** Where it comes from, or why there is none. */
  why: string;
}

/** What `npm init` writes for want of a test. */
const NO_TEST = /no test specified/;
const LOCKS: readonly [file: string, manager: string][] = [
  ['pnpm-lock.yaml', 'pnpm'],
  ['yarn.lock', 'yarn'],
  ['bun.lock', 'bun run'],
  ['bun.lockb', 'bun run'],
];

/** The first whose file is there decides. */
const BY_FILE: readonly [file: RegExp, command: string][] = [
  [/^Cargo\.toml$/, 'cargo test'],
  [/^go\.mod$/, 'go test ./...'],
  [/^(?:pytest\.ini|tox\.ini|conftest\.py)$/, 'python -m pytest -q'],
  [/^pom\.xml$/, 'mvn -q test'],
  [/\.(?:sln|csproj|fsproj)$/i, 'dotnet test'],
  [/^pubspec\.yaml$/, 'flutter test'],
];

function scriptOf(folder: string, names: readonly string[]): string {
  const scripts = asRecord(asRecord(parseJson(textOf(join(folder, 'package.json')))).scripts);
  const manager = LOCKS.find(([file]) => names.includes(file))?.[1] ?? 'npm run';
  const test = asString(scripts.test);
  if (test && !NO_TEST.test(test)) return `${manager} test`;
  const other = ['check', 'typecheck', 'build'].find((name) => asString(scripts[name]));
  return other ? `${manager} ${other}` : '';
}

function pythonTests(folder: string, names: readonly string[]): boolean {
  const configured = /\bpytest\b/.test(textOf(join(folder, 'pyproject.toml')));
  const written = (files: readonly string[]) => files.some((name) => /^test_.+\.py$|_test\.py$/.test(name));
  return configured || written(names) || written(fileNamesIn(join(folder, 'tests')));
}

function commandIn(folder: string): string {
  const names = fileNamesIn(folder);
  const script = names.includes('package.json') ? scriptOf(folder, names) : '';
  if (script) return script;
  const known = BY_FILE.find(([file]) => names.some((name) => file.test(name)))?.[1];
  if (known) return known;
  if (pythonTests(folder, names)) return 'python -m pytest -q';
  if (names.some((name) => /^build\.gradle(?:\.kts)?$/.test(name)))
    return isWindows() ? String.raw`.\gradlew.bat test` : './gradlew test';
  return /^test:/m.test(textOf(join(folder, 'Makefile'))) ? 'make test' : '';
}

export async function verifyCommandFor(folder: string): Promise<VerifyCommand> {
  const command = commandIn(folder);
  return { command, why: command ? 'the project names it' : 'the project names no tests, checks or build' };
}
