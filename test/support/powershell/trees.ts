// What PowerShell makes of the scripts in the tests, so that these run where there is none. It is kept in trees.jsonl, a line for
// each script. What a new test lacks there is added by running it with DORVANE_POWERSHELL=pwsh, or the path of another PowerShell.
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterAll, afterEach, beforeEach } from 'vitest';
import { keepTree, unread } from '../../../src/main/agent/safety/shell/read/trees.ts';
import { homeFolder } from '../../../src/main/core/files/known-folders.ts';
import { encodeHelperArg } from '../../../src/main/core/win32/commands.ts';
import { PROJECT_ROOT } from '../fake-host/fake-app.ts';

const FILE = new URL('trees.jsonl', import.meta.url);
/** In place of the folder that each test has for itself. */
const FOLDER = '/place';

const inJson = (text: string) => JSON.stringify(text).slice(1, -1);
const linesOf = () => readFileSync(FILE, 'utf8').split('\n').filter(Boolean);

function parse(scripts: readonly string[]): string[] {
  const folder = mkdtempSync(join(tmpdir(), 'dorvane-scripts-'));
  const [given, replies] = [join(folder, 'scripts'), join(folder, 'replies')];
  writeFileSync(given, scripts.map(encodeHelperArg).join('\n'));
  const script = join(PROJECT_ROOT, 'test/support/powershell/parse.ps1');
  const args = ['-NoProfile', '-NonInteractive', '-File', script, given, replies, PROJECT_ROOT];
  execFileSync(process.env.DORVANE_POWERSHELL ?? 'pwsh', args, { stdio: 'inherit' });
  const lines = readFileSync(replies, 'utf8').trim().split(/\r?\n/);
  rmSync(folder, { recursive: true });
  return lines.map((reply, at) => `[${JSON.stringify(scripts[at])},${reply}]`);
}

/** For each file of tests that judges PowerShell, behind its `useFakeHost`. */
export function usePowershell(): void {
  const missing = new Set<string>();
  const lines = linesOf();
  const folder = () => dirname(homeFolder());
  beforeEach(() => {
    unread.clear();
    for (const line of lines) {
      const [script, reply] = JSON.parse(line.replaceAll(FOLDER, () => inJson(folder())));
      keepTree(script, reply);
    }
  });
  afterEach(() => {
    for (const script of unread) missing.add(script.replaceAll(folder(), FOLDER));
  });
  afterAll(() => {
    if (missing.size === 0) return;
    if (!process.env.DORVANE_POWERSHELL)
      throw new Error(`${missing.size} scripts are not in trees.jsonl, such as: ${[...missing][0]}`);
    writeFileSync(FILE, `${[...new Set([...linesOf(), ...parse([...missing])])].sort().join('\n')}\n`);
  });
}
