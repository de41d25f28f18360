// Runs the Office tools' own scripts in PowerShell, with a small Excel and Outlook in place of the real ones.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { setOfficeRunner } from '../../../src/main/abilities/office/probe.ts';
import { runProgram } from '../../../src/main/core/process/run-program.ts';
import { powerShellFileText } from '../../../src/main/core/process/powershell.ts';
import { PROJECT_ROOT } from '../fake-host/fake-app.ts';
import { LAYING_OUT_MS, onWindows, powershellOnWindows } from '../windows/at-hand.ts';

const INSTALLED = { word: true, excel: true, outlook: true, outlookDefault: true };
const GET_RUNNING = '[System.Runtime.InteropServices.Marshal]::GetActiveObject($progId)';

/**
 * `scene` is PowerShell that arranges the programs: `$running` is the person's own, and `$started` one that a script
 * starts. `look` is an expression; the result reads what it gave after the script's end.
 */
export function officeInPowerShell(app: 'Excel' | 'Outlook', scene: string, look: string): () => unknown {
  let seen = '';
  setOfficeRunner(async (script, answerPath, timeoutMs, signal) => {
    const folder = path.dirname(answerPath);
    const seenPath = path.join(folder, 'seen.json');
    const file = path.join(folder, 'script.ps1');
    mkdirSync(folder, { recursive: true });
    const source = path.join(PROJECT_ROOT, 'test/support/office', `${app.toLowerCase()}.cs`);
    const lines = [
      `Add-Type -Path '${onWindows(source)}'`,
      `$running = $null`,
      `$started = New-Object Office.${app}`,
      scene,
      'function New-Object($ComObject) { $started }',
      script.replace(GET_RUNNING, '$running').replaceAll(folder, onWindows(folder)),
      `[System.IO.File]::WriteAllText('${onWindows(seenPath)}', (ConvertTo-Json @(${look}) -Compress -Depth 4))`,
    ];
    writeFileSync(file, powerShellFileText(lines.join('\r\n')));
    const { program, args } = powershellOnWindows(file);
    const { stdout, stderr } = await runProgram(program, args, {
      timeoutMs: Math.max(timeoutMs, LAYING_OUT_MS),
      signal,
    });
    try {
      seen = readFileSync(seenPath, 'utf8');
      return readFileSync(answerPath, 'utf8');
    } catch (error) {
      throw new Error(`${stdout}${stderr}`, { cause: error });
    }
  }, INSTALLED);
  return () => JSON.parse(seen);
}
