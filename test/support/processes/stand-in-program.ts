// A shell script that is found on the PATH under the name of a program that this machine lacks.
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { vi } from 'vitest';
import { platform } from '../../../src/platform/current.ts';
import { skipTest } from './skip-test.ts';

/** PowerShell is asked to run a file's text. Its stand-in has that file as its last argument. */
const NAME_SCRIPT_FILE = [
  'for last; do :; done',
  'command=$(printf %s "$last" | base64 -d 2>/dev/null | iconv -f utf-16le -t utf-8 2>/dev/null)',
  `file=$(printf %s "$command" | sed -n "s/^Invoke-Expression.* -LiteralPath '\\(.*\\)' -Raw .*/\\1/p")`,
  '[ -z "$file" ] || set -- "$file"',
].join('\n');

/** For a test whose programs are shell scripts. */
export function skipWithoutShellScripts(): void {
  if (process.platform === 'win32') skipTest('a shell script cannot stand in for a program on Windows');
}

/** It runs `script` after noting its arguments. Gives a reader of those, one list for each run. */
export function standInProgram(name: string, script = ''): () => string[][] {
  // There the real program would run, and do to this computer what the test only means to see asked.
  skipWithoutShellScripts();
  const folder = path.join(platform().app.paths.temp, 'programs');
  const runs = path.join(folder, `${name}.runs`);
  mkdirSync(folder, { recursive: true });
  const noteArguments = `(IFS='\t'; printf '%s\\n' "$*") >> '${runs}'`;
  const steps = [noteArguments, ...(name === 'powershell.exe' ? [NAME_SCRIPT_FILE] : []), script];
  writeFileSync(path.join(folder, name), `#!/bin/sh\n${steps.join('\n')}\n`, { mode: 0o755 });
  vi.stubEnv('PATH', `${folder}${path.delimiter}${process.env.PATH}`);
  return () => {
    const lines = existsSync(runs) ? readFileSync(runs, 'utf8').split('\n').slice(0, -1) : [];
    return lines.map((line) => line.split('\t'));
  };
}
