// Compiles the Windows helper's C# with Mono, as strictly as Windows PowerShell does. Its program takes the rows of the
// script's table as arguments.
import { execFileSync } from 'node:child_process';
import { globSync, mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { PROJECT_ROOT } from '../fake-host/fake-app.ts';

const files = (pattern: string) =>
  globSync(pattern, { cwd: PROJECT_ROOT }).map((file) => path.join(PROJECT_ROOT, file));

export const HELPER_SCRIPT = path.join(PROJECT_ROOT, 'resources/win-context.ps1');
export const helperSources = () => files('resources/win-helper/**/*.cs');

/** Command, lane and method of each. */
export function helperRows(): string[][] {
  const script = readFileSync(HELPER_SCRIPT, 'utf8');
  const rows = script.matchAll(/^\$server\.Add\('(\w+)', '(\w+)', '([\w.]+)'\)$/gm);
  return Array.from(rows, (row) => row.slice(1));
}

/** The program, in a folder of its own that the caller removes. */
export function compileHelper(): string {
  const program = path.join(mkdtempSync(path.join(tmpdir(), 'dorvane-helper-')), 'helper.exe');
  // No more assemblies than PowerShell is sure to give the compiler.
  const assemblies = ['-noconfig', '-r:System', '-r:Accessibility'];
  const options = ['-langversion:5', ...assemblies, '-warnaserror', `-out:${program}`];
  execFileSync('mcs', [...options, ...helperSources(), ...files('test/support/win-helper/*.cs')], {
    stdio: 'inherit',
  });
  return program;
}
