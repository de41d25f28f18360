// Has a real PowerShell read scripts as the Windows helper does. DORVANE_POWERSHELL names one that is not called "pwsh".
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { encodeHelperArg } from '../../../src/main/core/win32/commands.ts';
import { PROJECT_ROOT } from '../fake-host/fake-app.ts';

/** The helper's replies, as JSON. */
export function parseScripts(scripts: readonly string[]): string[] {
  const folder = mkdtempSync(join(tmpdir(), 'dorvane-scripts-'));
  const [given, replies] = [join(folder, 'scripts'), join(folder, 'replies')];
  writeFileSync(given, scripts.map(encodeHelperArg).join('\n'));
  const script = join(PROJECT_ROOT, 'test/support/powershell/parse.ps1');
  const args = ['-NoProfile', '-NonInteractive', '-File', script, given, replies, PROJECT_ROOT];
  execFileSync(process.env.DORVANE_POWERSHELL ?? 'pwsh', args, { stdio: 'inherit' });
  const lines = readFileSync(replies, 'utf8').trim().split(/\r?\n/);
  rmSync(folder, { recursive: true });
  return lines;
}
